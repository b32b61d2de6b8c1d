/*
 * Reads the build's record from the application folder once, on construction, and derives the
 * version, date and description texts from it. A record that can't be parsed makes the
 * construction fail. The texts are put together at each reading, so they use the language that is
 * set at that moment.
 */
import { join } from 'node:path';
import type { DesktopRuntime } from '../../../runtime/api';
import { inject, injectable, TYPES } from '../container';
import type { FileService } from '../files/FileService';
import type { I18nService } from '../i18n/I18nService';
import type { ConfigIpcMainInvokeMediator } from './ConfigIpcMainInvokeMediator';
import { PACKAGE_RECORD_FILE, type PackageRecord, parsePackageRecord } from './packageRecord';

const SYSTEM_NAMES: Record<string, string> = { win32: 'Windows', darwin: 'Mac', linux: 'Linux' };

/** What the host knows about its own build. */
@injectable()
export class ConfigService {
  readonly applicationPath: string;
  private readonly record: PackageRecord;

  /**
   * The mediator is not used here; asking for it makes the container build it, and that registers
   * its handlers.
   */
  constructor(
    @inject(TYPES.I18n) private readonly translations: I18nService,
    @inject(TYPES.FileService) files: FileService,
    @inject(TYPES.PlatformTarget) private readonly platform: string,
    @inject(TYPES.ConfigIpcMainHandleMediator) _mediator: ConfigIpcMainInvokeMediator,
    @inject(TYPES.Runtime) runtime: DesktopRuntime,
  ) {
    this.applicationPath = runtime.app.folder('app');
    this.record = parsePackageRecord(files.readFileSync(join(this.applicationPath, PACKAGE_RECORD_FILE)));
  }

  /**
   * A number of 0 counts as none: 123 gives `1.11.0 (123)`, while 0 gives plain `1.11.0`.
   */
  get version(): string {
    return this.buildNumber ? `${this.record.version} (${this.buildNumber})` : this.record.version;
  }

  /** Without the build's number. */
  get releaseVersion(): string {
    return this.record.version;
  }

  /**
   * Takes the leading digits, so `123-rc` gives 123. Text without them, or no entry, gives
   * `undefined`.
   */
  get buildNumber(): number | undefined {
    const number = Number.parseInt(this.record.buildNumber ?? '', 10);
    return Number.isNaN(number) ? undefined : number;
  }

  get buildTime(): number {
    return Number.parseInt(this.record.buildTime, 10);
  }

  /**
   * The day is that of the machine's time zone, so one build can show different dates on two
   * machines.
   */
  get buildFormattedDate(): string {
    return new Date(this.buildTime).toLocaleDateString(this.translations.i18n.language);
  }

  get desktopBuildType(): PackageRecord['desktopBuildType'] {
    return this.record.desktopBuildType;
  }

  get isProductionDesktopBuildType(): boolean {
    return this.desktopBuildType === 'production';
  }

  get isDevelopmentDesktopBuildType(): boolean {
    return this.desktopBuildType === 'development';
  }

  get applicationVersionData(): string {
    return `${this.version} ${this.translations.i18n.t('from')} ${this.buildFormattedDate}`;
  }

  /**
   * Empty on a platform that the table of names doesn't list.
   */
  get applicationDescriptionData(): string {
    const system = SYSTEM_NAMES[this.platform];
    return system ? `${this.translations.i18n.t('about-description')} ${system}` : '';
  }
}
