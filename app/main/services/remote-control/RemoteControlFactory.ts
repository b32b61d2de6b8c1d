import type { AppWindow } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../../shell/container';
import type { I18nService } from '../../shell/i18n/I18nService';
import type { ServiceController } from '../service-controller/ServiceController';
import { RemoteControlMediator } from './RemoteControlMediator';
import {
  DarwinRemoteControlService,
  LinuxRemoteControlService,
  type RemoteControlService,
  WindowsRemoteControlService,
} from './RemoteControlService';

const SERVICES: Record<string, typeof RemoteControlService> = {
  win32: WindowsRemoteControlService,
  darwin: DarwinRemoteControlService,
};

@injectable()
export class RemoteControlFactory {
  constructor(
    @inject(TYPES.PlatformTarget) private readonly platform: string,
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.I18n) private readonly translations: I18nService,
    @inject(TYPES.ServiceController) private readonly serviceController: ServiceController,
  ) {}

  create(window: AppWindow): RemoteControlService {
    const { platform, logger } = this;
    logger.debug(`Creating RemoteControl for ${platform} platform`);
    const Service = SERVICES[platform] ?? LinuxRemoteControlService;
    const service = new Service(platform, logger, this.translations, this.serviceController);
    new RemoteControlMediator(logger, service, window);
    return service;
  }
}
