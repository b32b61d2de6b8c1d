/*
 * Attaches a debug session to a window's page, turns on its network events and logs the lines that
 * describeTraffic makes of them. The link is the live state behind isAttached, while the stored
 * setting carries the mode over a restart. Switching on or off changes both, and a failed start
 * goes back through detach.
 */
import type { AppWindow, DebugSession } from '../../../runtime/api';
import { IpcTopBarEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import type { ChannelLayer } from '../channels';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../container';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import { CDTDebuggerCommand, describeTraffic } from './describeTraffic';

/** Debug mode: writes the network traffic of one page to the log, across restarts, until it is switched off. */
@injectable()
export class CDTDebuggerService {
  @lazyInject(TYPES.TopBarMenu) private readonly topBarMenu!: HostServices['TopBarMenu'];
  private link?: DebugSession;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.Channels) channels: ChannelLayer,
  ) {
    channels.handle(IpcTopBarEvent.debuggingState, () => this.isAttached);
  }

  get isAttached(): boolean {
    return this.link?.isAttached ?? false;
  }

  get isDetached(): boolean {
    return !this.isAttached;
  }

  async initialize(window: AppWindow): Promise<void> {
    if (this.isAttached) return;
    try {
      await this.attach(window);
      await this.enableInterceptor(CDTDebuggerCommand.EnableNetworkInterception);
      // Stored last, so a start that fails at either step above is not remembered for the next
      // run.
      this.settings.set('APP_DEBUGGING_MODE', true);
    } catch (cause) {
      await this.detach();
      throw new Error('Failed while trying to initialize CDT interceptors', { cause });
    }
  }

  async terminate(): Promise<void> {
    // Stored first, so the mode stays off at the next start even if detaching fails.
    this.settings.set('APP_DEBUGGING_MODE', false);
    await this.detach();
  }

  async enableInterceptor(command: CDTDebuggerCommand): Promise<void> {
    await this.link?.send(command);
  }

  async attach(window: AppWindow): Promise<void> {
    this.link = await window.contents.debug();
    this.link.on('event', (method, params) => {
      const line = describeTraffic(method, params);
      if (line) this.logger.debug(line);
    });
    // Only now: the title bar answers this by asking whether debug mode is attached.
    this.topBarMenu.setSupportMenuState(true);
  }

  async detach(): Promise<void> {
    // The field is emptied before the menu is updated, because the title bar then asks for the
    // state and must get false. The session may have ended already, hence the check before
    // detaching.
    const { link } = this;
    this.link = undefined;
    this.topBarMenu.setSupportMenuState(false);
    if (link?.isAttached) await link.detach();
  }
}
