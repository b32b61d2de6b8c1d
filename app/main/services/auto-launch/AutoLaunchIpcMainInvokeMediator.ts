/*
 * Passes the page's requests about starting at log-in to AutoLaunchService and returns its
 * promises, so a registration that fails also fails the request.
 */
import { IpcAutoLaunchEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { IpcMainInvokeMediator, type RequestEntry } from '../../shell/channels';
import { container, inject, injectable, TYPES } from '../../shell/container';

/**
 * Looked up at each request, so that building the mediator does not need the service.
 */
const service = () => container.get(TYPES.AutoLaunchService);

@injectable()
export class AutoLaunchIpcMainInvokeMediator extends IpcMainInvokeMediator {
  /**
   * Static because the constructor hands it to super(), before which "this" cannot be used.
   */
  private static readonly table: RequestEntry[] = [
    { name: IpcAutoLaunchEvent.getIsAutoLaunchEnabled, handler: () => service().isAutoLoginEnabled() },
    { name: IpcAutoLaunchEvent.enableAutoLaunch, handler: () => service().enableAutoLaunch() },
    { name: IpcAutoLaunchEvent.disableAutoLaunch, handler: () => service().disableAutoLaunch() },
    { name: IpcAutoLaunchEvent.toggleAutoLaunch, handler: () => service().toggleAutoLaunch() },
  ];

  constructor(@inject(TYPES.Logger) logger: Logger) {
    super(logger, AutoLaunchIpcMainInvokeMediator.table);
  }
}
