/*
 * Answers page requests for the application's version and description texts with what
 * `ConfigService` currently gives.
 */
import { IpcConfigEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { IpcMainInvokeMediator, type RequestEntry } from '../channels';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../container';

@injectable()
export class ConfigIpcMainInvokeMediator extends IpcMainInvokeMediator {
  /**
   * Fetched lazily because `ConfigService` takes this mediator in its constructor, so the mediator
   * is built first. The handlers touch the service only when a request comes.
   */
  @lazyInject(TYPES.ConfigService) private static readonly configService: HostServices['ConfigService'];

  private static readonly table: RequestEntry[] = [
    {
      name: IpcConfigEvent.getApplicationVersionData,
      handler: () => ConfigIpcMainInvokeMediator.configService.applicationVersionData,
    },
    {
      name: IpcConfigEvent.getApplicationDescriptionData,
      handler: () => ConfigIpcMainInvokeMediator.configService.applicationDescriptionData,
    },
  ];

  constructor(@inject(TYPES.Logger) logger: Logger) {
    super(logger, ConfigIpcMainInvokeMediator.table);
  }
}
