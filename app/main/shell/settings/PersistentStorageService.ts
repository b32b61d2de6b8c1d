/*
 * Gives typed access to the settings, laying stored values over the defaults. Reads return the
 * stored value or else the default, cloned in both cases. Writes of one value, of several and of
 * defaults meet in one private method, which checks everything against the schemas before it
 * touches the file object. That object loads and migrates the content while this service is being
 * constructed, so reads work straight away.
 */
import { join } from 'node:path';
import * as z from 'zod/mini';
import type { DesktopRuntime } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { type SettingKey, type Settings, settingSchemas } from '../../../shared/records';
import { inject, injectable, TYPES } from '../container';
import { loggable } from '../logging/loggable';
import { SettingsFile } from './SettingsFile';
import { settingDefaults } from './settingDefaults';

const SETTINGS_FILE_NAME = 'config.json';

/**
 * Asks for own keys only, so inherited names such as `constructor` are not taken for settings.
 */
function isSettingKey(name: string): name is SettingKey {
  return Object.hasOwn(settingSchemas, name);
}

/**
 * Returns the schema's output rather than the input, so whatever the schema normalizes is what
 * gets stored. The errors name the setting but leave the value out.
 */
function checked(name: string, value: unknown): [SettingKey, unknown] {
  if (!isSettingKey(name)) throw new Error(`"${name}" is not a setting`);
  const result = z.safeParse(settingSchemas[name], value);
  if (!result.success) throw new Error(`The value is not valid for the setting ${name}`);
  return [name, result.data];
}

function pick<Key extends SettingKey>(keys: readonly Key[], read: (key: Key) => unknown): Pick<Settings, Key> {
  return Object.fromEntries(keys.map((key) => [key, read(key)])) as Pick<Settings, Key>;
}

/** Every value in here fits its key's schema, and callers get copies. */
@injectable()
export class PersistentStorageService {
  private readonly file: SettingsFile;

  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    this.file = new SettingsFile(join(runtime.app.folder('userData'), SETTINGS_FILE_NAME), logger, (from, to) =>
      logger.info(`[PersistentStorageService] migrate from ${from} -> ${to}`),
    );
    const settings = this.getMultiple(Object.keys(settingSchemas) as SettingKey[]);
    logger.debug(`Persistent storage data:\n${JSON.stringify(settings, null, 4)}`);
  }

  get<Key extends SettingKey>(key: Key): Settings[Key];
  get(name: string): unknown;
  get(name: string): unknown {
    if (!isSettingKey(name)) return undefined;
    const stored = this.file.values[name];
    // Only `undefined` falls back to the default; a stored `null`, `false` or 0 is returned as it
    // is.
    return stored === undefined ? this.getDefault(name) : structuredClone(stored);
  }

  getMultiple<Key extends SettingKey>(keys: readonly Key[]): Pick<Settings, Key> {
    return pick(keys, (key) => this.get(key));
  }

  getDefault<Key extends SettingKey>(key: Key): Settings[Key] {
    return structuredClone(settingDefaults[key]);
  }

  getDefaultMultiple<Key extends SettingKey>(keys: readonly Key[]): Pick<Settings, Key> {
    return pick(keys, (key) => this.getDefault(key));
  }

  /** Takes any text as the name, for what pages send; a known key is typed. Throws for what does not fit. */
  @loggable({ withArguments: true })
  set<Name extends string>(name: Name, value: Name extends SettingKey ? Settings[Name] : unknown): void {
    // A computed key makes an own property even for `__proto__`, so the check sees that name and
    // refuses it.
    this.write({ [name]: value });
  }

  @loggable({ withArguments: true })
  setMultiple(values: Partial<Settings>): void {
    this.write(values);
  }

  @loggable({ withArguments: true })
  remove(key: SettingKey): void {
    // Drops the key from the file, so the setting follows the default from now on, even if that
    // changes in a later version. `reset` writes today's default into the file instead.
    this.file.change((values) => delete values[key]);
  }

  @loggable({ withArguments: true })
  reset(keys: readonly SettingKey[]): void {
    this.write(this.getDefaultMultiple(keys));
  }

  @loggable
  clear(): void {
    this.file.clear();
  }

  @loggable
  openInEditor(): Promise<void> {
    // Until the first change there is no file to open.
    this.file.save();
    return this.runtime.app.openPath(this.file.path);
  }

  private write(changes: object): void {
    // Must finish for all entries before the change below: one bad value throws here, and neither
    // memory nor disk has been altered.
    const entries = Object.entries(changes).map(([name, value]) => checked(name, value));
    this.file.change((values) => Object.assign(values, Object.fromEntries(entries)));
  }
}
