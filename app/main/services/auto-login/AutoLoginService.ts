import type { Logger } from '../../../shared/logging';
import type { AutoLoginMethod, AutoLoginMethodError } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';

/** Automatic sign-in is not built yet: it knows no method, and so has no error either. */
@injectable()
export class AutoLoginService {
  readonly availableMethods: AutoLoginMethod[] = [];
  readonly methodErrors: AutoLoginMethodError[] = [];

  constructor(@inject(TYPES.Logger) private readonly logger: Logger) {}

  createConfigFile(): void {
    this.logger.warn('Automatic sign-in is not available yet: no configuration file is written');
  }
}
