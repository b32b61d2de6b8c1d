import { randomBytes } from 'node:crypto';
import type { DesktopRuntime } from '../../../runtime/api';
import { buildSettings } from '../../../shared/buildSettings';
import type { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../container';
import { loggable } from '../logging/loggable';

const APPLICATION = buildSettings.appId;
const BASE_ID = 'base-secret';

@injectable()
export class SecretStorageService {
  /** Ends in the secret or in a failure, once a locked store's password prompt has been answered. */
  readonly baseSafeSecret: Promise<string>;

  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    this.baseSafeSecret = this.initializeBaseSecret();
    this.baseSafeSecret.catch((error) =>
      logger.error('SecretStorageService: failed to initialize base secret', String(error)),
    );
  }

  generateSecureSecret(length = 32): string {
    return randomBytes(length).toString('hex');
  }

  @loggable
  async initializeBaseSecret(): Promise<string> {
    // Only the instance that holds the lock becomes ready. So two first starts make one secret, and a second start
    // never hangs on the password prompt of a locked store.
    await this.runtime.app.whenReady();
    const stored = await this.getSecretById(BASE_ID);
    if (stored) return stored;
    const secret = this.generateSecureSecret();
    await this.saveSecretById(BASE_ID, secret);
    return secret;
  }

  @loggable({ withArguments: true })
  getSecretById(account: string): Promise<string | undefined> {
    return this.runtime.secrets.get(APPLICATION, account);
  }

  @loggable
  saveSecretById(account: string, secret: string): Promise<void> {
    return this.runtime.secrets.set(APPLICATION, account, secret);
  }
}
