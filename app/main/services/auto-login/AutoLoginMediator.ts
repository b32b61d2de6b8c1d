/*
 * Lets the page read the preset servers and their errors from AutoLoginService and apply one by
 * its key. Apart from that last request, the handlers only look up what the service gathered when
 * it was built.
 */
import type { Off } from '../../../runtime/api';
import { IpcAutoLoginEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { EventMediator } from '../../shell/channels';
import { inject, injectable, TYPES } from '../../shell/container';
import type { AutoLoginService } from './AutoLoginService';

@injectable()
export class AutoLoginMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.AutoLoginService) private readonly service: AutoLoginService,
  ) {
    super(logger, 'Auto login');
    // Comes after super() because the service field is assigned only then, and listen() needs it
    // for its handlers.
    this.initialize();
  }

  protected listen(): Off[] {
    const { channels, service } = this;
    return [
      channels.on(IpcAutoLoginEvent.getAllAvailableMethods, () => service.available),
      channels.on(IpcAutoLoginEvent.getAllMethodErrors, () => service.errors),
      channels.on(IpcAutoLoginEvent.getErrorDataByMethodKey, (_from, key) => service.handleGetErrorDataByKey(key)),
      channels.on(IpcAutoLoginEvent.getMethodDataByMethodKey, (_from, key) => service.handleGetMethodDataByKey(key)),
      channels.on(IpcAutoLoginEvent.getFirstAvailableMethodDataWithServerAndOrganization, () =>
        service.handleGetFirstAvailableMethodDataWithServerAndOrganization(),
      ),
      channels.on(IpcAutoLoginEvent.useMethodByKey, (_from, key) => {
        service.handleUseMethodByKey(key);
        // The answer is true for an unknown key as well; the service logs that case and changes
        // nothing.
        return true;
      }),
    ];
  }
}
