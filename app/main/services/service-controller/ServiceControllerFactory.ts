import type { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../../shell/container';
import {
  DarwinServiceController,
  LinuxServiceController,
  type runCommand,
  type ServiceController,
} from './ServiceController';
import { WindowsServiceController } from './WindowsServiceController';

const CONTROLLERS: Record<string, typeof ServiceController> = {
  win32: WindowsServiceController,
  darwin: DarwinServiceController,
};

@injectable()
export class ServiceControllerFactory {
  constructor(
    @inject(TYPES.PlatformTarget) private readonly platform: string,
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.CommandRunner) private readonly run: typeof runCommand,
  ) {}

  create(): ServiceController {
    this.logger.debug(`Creating ServiceController for ${this.platform} platform`);
    return new (CONTROLLERS[this.platform] ?? LinuxServiceController)(this.logger, this.run);
  }
}
