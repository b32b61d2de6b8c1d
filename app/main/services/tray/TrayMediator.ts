/*
 * Connects window events, an application event and channel events to the tray menu, so that the
 * menu offers what fits the present state. Control runs one way: a listener calls a method of
 * TrayMenu, which changes its items and hands the menu to the tray again. TrayMenu starts this
 * mediator after it has built its items, because the listeners change items that have to exist by
 * then.
 */
import type { DesktopRuntime, Off } from '../../../runtime/api';
import { IpcTrayMenuEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { ApplicationStateServiceEvent, EventMediator } from '../../shell/channels';
import { inject, injectable, TYPES } from '../../shell/container';
import type { ApplicationStateService } from '../../shell/state/ApplicationStateService';
import type { TrayMenu } from './TrayMenu';

/** Keeps the tray's menu in step with the main window, the sign-in and the page. */
@injectable()
export class TrayMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.TrayMenu) private readonly tray: TrayMenu,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    super(logger, 'Tray menu');
  }

  protected listen(): Off[] {
    const { tray, channels } = this;
    const window = this.applicationState.getMainWindow();
    const offerShow = () => tray.changeMinimizeMaximizeItems(true);
    const offerCollapse = () => tray.changeMinimizeMaximizeItems(false);
    // Hidden and minimized count as the same state here, so either one offers to show the window.
    // The returned functions take the listeners off again.
    return [
      window.on('hide', offerShow),
      window.on('minimize', offerShow),
      window.on('show', offerCollapse),
      window.on('restore', offerCollapse),
      this.runtime.app.on('activate', offerCollapse),
      channels.on(IpcTrayMenuEvent.setDoNotDisturb, (_from, isOn) => tray.setDoNotDisturb(isOn)),
      channels.on(ApplicationStateServiceEvent.userLoggedIn, () => tray.changeDoNotDisturbItems(true)),
      channels.on(ApplicationStateServiceEvent.userLoggedOut, () => tray.changeDoNotDisturbItems(false)),
    ];
  }
}
