import type { Contents, DesktopRuntime, Off, ShownNotice } from '../../../runtime/api';
import { IpcNotificationEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import type { PageNotice } from '../../../shared/records';
import { ApplicationStateServiceEvent, EventMediator, sendToPage } from '../../shell/channels';
import { container, inject, injectable, TYPES } from '../../shell/container';

/** Keeps at most one notification of the page on the desktop: the one asked for last, and none after a logout. */
@injectable()
export class NotificationMediator extends EventMediator {
  private shown?: ShownNotice;
  private wanted?: PageNotice;

  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    super(logger, 'Notification');
    this.initialize();
  }

  protected listen(): Off[] {
    const close = () => this.close();
    return [
      this.channels.handle(IpcNotificationEvent.show, (from, notice) => this.show(from.contents, notice)),
      this.channels.on(IpcNotificationEvent.close, close),
      this.channels.on(ApplicationStateServiceEvent.userLoggedOut, close),
      this.runtime.app.on('beforeQuit', close),
    ];
  }

  private async show(page: Contents, notice: PageNotice): Promise<void> {
    this.close();
    this.wanted = notice;
    const shown = await container.get(TYPES.NotificationService).notifyForPage(notice);
    if (this.wanted !== notice) return shown.close();
    this.shown = shown;
    shown.on('click', () => sendToPage(page, IpcNotificationEvent.clicked, notice.subject));
  }

  private close(): void {
    this.shown?.close();
    this.shown = undefined;
    this.wanted = undefined;
  }
}
