/*
 * Lets a page open a window by sending its token over IPC. The message table maps the event to a
 * static handler, which has the service build the window and then shows it.
 */
import { IpcWindowManagementEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { IpcMainMediator, type MessageEntry } from '../channels';
import { inject, injectable, lazyInject, TYPES } from '../container';
import type { WindowManagementService } from './WindowManagementService';

@injectable()
export class WindowManagementIpcMainMediator extends IpcMainMediator {
  @lazyInject(TYPES.WindowManagementService) private static readonly service: WindowManagementService;

  private static readonly table: MessageEntry[] = [
    {
      name: IpcWindowManagementEvent.createAndShowWindow,
      handler: (_from, { token }) => WindowManagementIpcMainMediator.handleCreateAndShowWindow(token),
    },
  ];

  /**
   * The table is static because nothing on this can be read before super() returns.
   */
  constructor(@inject(TYPES.Logger) logger: Logger) {
    super(logger, WindowManagementIpcMainMediator.table);
  }

  static async handleCreateAndShowWindow(token: string): Promise<void> {
    // A new window is answered hidden, hence the second call. If building fails, the rejection
    // skips it; if the window has closed meanwhile, showWindow finds nothing and does nothing.
    await WindowManagementIpcMainMediator.service.createWindow(token);
    WindowManagementIpcMainMediator.service.showWindow(token);
  }
}
