import type { AppWindow } from '../../../runtime/api';
import { IpcTopBarEvent } from '../../../shared/channels';
import { sendToPage } from '../../shell/channels';
import { injectable } from '../../shell/container';

/** The application menu is not built yet. This only keeps the title bar's "debugging" label true. */
@injectable()
export class TopBarMenu {
  private window?: AppWindow;

  buildAndSet(window: AppWindow): void {
    this.window = window;
  }

  setSupportMenuState(_isDebugging: boolean): void {
    sendToPage(this.window?.contents, IpcTopBarEvent.renderTopBar);
  }
}
