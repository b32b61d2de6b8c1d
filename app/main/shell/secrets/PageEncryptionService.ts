import type { DesktopRuntime, Encryption } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../container';

const ENCODING = 'base64';
const TRIAL_TEXT = 'There and back, туда и обратно';

/**
 * Enciphers the messenger's page storage. The page can't start when it is told "no" over enciphered values, and resets
 * its data when enciphering fails after a "yes". So the answer is settled, and tried out, before the page loads.
 */
@injectable()
export class PageEncryptionService {
  isAvailable = false;
  private readonly encryption: Encryption;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.Runtime) runtime: DesktopRuntime,
  ) {
    this.encryption = runtime.encryption;
  }

  async prepare(): Promise<void> {
    try {
      const hasKey = await this.encryption.prepare();
      this.isAvailable = hasKey && this.decrypt(this.encrypt(TRIAL_TEXT)) === TRIAL_TEXT;
    } catch (error) {
      this.logger.error('The trial of the string encryption failed:', error);
    }
    if (!this.isAvailable) this.logger.warn('String encryption is not available: page storage stays plain');
  }

  encrypt(text: string): string {
    return Buffer.from(this.encryption.encrypt(text)).toString(ENCODING);
  }

  decrypt(enciphered: string): string {
    return this.encryption.decrypt(Buffer.from(enciphered, ENCODING));
  }
}
