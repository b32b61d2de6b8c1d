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
    this.initialize();
  }

  protected listen(): Off[] {
    return [
      this.channels.on(IpcAutoLoginEvent.getAllAvailableMethods, () => this.service.availableMethods),
      this.channels.on(IpcAutoLoginEvent.getAllMethodErrors, () => this.service.methodErrors),
    ];
  }
}
