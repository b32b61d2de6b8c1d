/*
 * Collects preset servers from a configuration file and from two environment variables, and
 * applies one on request. The constructor runs every check and sorts the outcomes into available
 * methods and errors, which the lookups then search. Separately, it can create the configuration
 * file with defaults and open it for editing; that does not touch the two lists.
 */
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { DesktopRuntime } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { AutoLogin, type AutoLoginMethod, type AutoLoginMethodError } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';
import type { FileService } from '../../shell/files/FileService';
import type { PersistentStorageService } from '../../shell/settings/PersistentStorageService';
import {
  AutoLoginServiceError,
  type Preset,
  validateServerAndOrganization,
  validateServerOnly,
} from './autoLoginSchemas';

const CONFIG_FILE = 'nerlo-tenant-config.json';

/** The server and organisation that an administrator has preset. Read once: a change holds from the next start. */
@injectable()
export class AutoLoginService {
  /** In the order in which the page tries them. */
  readonly available: AutoLoginMethod[] = [];
  readonly errors: AutoLoginMethodError[] = [];
  private readonly configFile: string;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.FileService) private readonly files: FileService,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    // Must come before the checks and before any call that creates or opens the file, as they all
    // use this path.
    this.configFile = join(runtime.app.folder('appData'), CONFIG_FILE);
    if (files.existsSync(this.configFile)) this.evaluateConfigFile();
    // Runs after the file, which gives the file's methods precedence in every search that takes
    // the first match.
    this.evaluateEnvironment();
    logger.debug(`Available auto login methods: ${JSON.stringify(this.available)}`);
    logger.debug(`Auto login methods errors: ${JSON.stringify(this.errors)}`);
  }

  handleGetMethodDataByKey(key: string): AutoLoginMethod | undefined {
    return this.available.find(({ type }) => type === key);
  }

  handleGetFirstAvailableMethodDataWithServerAndOrganization(): AutoLoginMethod | undefined {
    // An empty organisation does not count: { server, organization: '' } is available, yet it is
    // passed over here.
    return this.available.find(({ server, organization }) => server && organization);
  }

  handleGetErrorDataByKey(key: string): AutoLoginMethodError | undefined {
    return this.errors.find(({ type }) => type === key);
  }

  handleUseMethodByKey(key: string): void {
    const method = this.handleGetMethodDataByKey(key);
    if (!method) {
      this.logger.error(`Method ${key} not exist in available methods: ${JSON.stringify(this.available)}`);
      return;
    }
    this.logger.debug(`Find available method with key: ${key}, applying data`);
    // The default address changes together with the current one.
    this.settings.setMultiple({ APP_SERVER_ADDRESS: method.server, APP_DEFAULT_SERVER_ADDRESS: method.server });
  }

  createConfigFile(): void {
    const address = pathToFileURL(this.configFile);
    // An existing file is left as it is, so an administrator's edits survive a second call.
    if (this.files.existsSync(address)) {
      this.logger.error(`Failed while trying to create file: "${address}", file already exists`);
    } else {
      this.writeDefaults(address);
    }
    // Reached in both cases: a file that already existed is opened too.
    this.openConfigFile();
  }

  openConfigFile(): void {
    // Callers do not wait for the opening, so a rejection has to be caught here.
    this.runtime.app.openPath(this.configFile).catch((error) => this.logFailure(error));
  }

  private writeDefaults(address: URL): void {
    try {
      const server = this.settings.getDefault('APP_SERVER_ADDRESS');
      // Checked before anything is written: if the default address were no web address, this would
      // throw, and both the file and the flag below would stay untouched.
      const preset = validateServerAndOrganization({ server, organization: '' });
      this.files.writeFileSync(address, JSON.stringify(preset, null, 2));
      this.logger.debug(`File creation successfully completed: "${address}" `);
      this.logger.debug('Restore APP_HAS_USER_EVER_LOGGED_IN flag to default false');
      // Comes after the write, so a file that cannot be written does not reset the flag.
      this.settings.set('APP_HAS_USER_EVER_LOGGED_IN', false);
    } catch (error) {
      this.logFailure(error);
    }
  }

  private evaluateConfigFile(): void {
    // The decoder drops the byte order mark that some editors write.
    const read = (): unknown => JSON.parse(new TextDecoder().decode(this.files.readFileSync(this.configFile)));
    // The reading happens inside each check, so its failure is recorded for that method. A file
    // holding "<html>" thus gives two errors, one for each file method, and the variables are
    // still evaluated.
    this.evaluate(AutoLogin.ByConfigFileWithServerAndOrganization, () => validateServerAndOrganization(read()));
    this.evaluate(AutoLogin.ByConfigFileWithServerWithSingleOrganization, () => {
      const content = read();
      this.logger.debug(JSON.stringify(content));
      return validateServerOnly(content);
    });
  }

  private evaluateEnvironment(): void {
    const { NERLO_TENANT_SERVER_NAME: server, NERLO_TENANT_ORGANIZATION_NAME: organization } = process.env;
    // Without a server there is nothing to try, and that is no error either.
    if (server === undefined) return;
    // Only a missing variable skips this method; an empty one is evaluated and passes as an
    // organisation.
    if (organization !== undefined) {
      this.evaluate(AutoLogin.ByEnvironmentVariableWithServerAndOrganization, () =>
        validateServerAndOrganization({ server, organization }),
      );
    }
    this.evaluate(AutoLogin.ByEnvironmentVariableWithServerWithSingleOrganization, () =>
      validateServerOnly({ server }),
    );
  }

  private evaluate(type: AutoLoginMethod['type'], readPreset: () => Preset): void {
    try {
      // The preset is read before push() runs, so a failure adds nothing here and the method ends
      // up among the errors instead.
      this.available.push({ type, ...readPreset() });
    } catch (error) {
      this.errors.push({ type, error: (error as Error).message || 'Unknown error occurred' });
      this.logFailure(error);
    }
  }

  private logFailure(error: unknown): void {
    this.logger.error((error as Error).message);
    // Only a failed validation carries details; a parse or file error has its message alone.
    if (error instanceof AutoLoginServiceError) this.logger.error(JSON.stringify(error.data));
  }
}
