import { readFileSync } from 'node:fs';
import * as z from 'zod/mini';
import type { Logger } from '../../../shared/logging';
import { type Settings, settingSchemas } from '../../../shared/records';
import { saveOwnFile } from '../files/writeFileAtomically';
import { isNewerVersion, settingMigrations } from './settingMigrations';

/** Loose, so that the keys of a later version survive a run of this one. */
const contentSchema = z.partial(z.looseObject({ ...settingSchemas, migratedTo: z.string() }));
type Content = Partial<Settings> & { migratedTo?: string };

const emptyContent = (): Content => ({ migratedTo: settingMigrations.at(-1)?.version });

function parseContent(text: string): Content | undefined {
  try {
    return z.parse(contentSchema, JSON.parse(text));
  } catch {
    return undefined;
  }
}

/**
 * Holds the keys that were written. A change is on disk when `change` returns; where the disk refuses, it is logged
 * and holds for this run. A sound file is not written when it is opened: a second start opens it as well.
 */
export class SettingsFile {
  private content = emptyContent();
  /** A file that could not be read may be perfectly good, so this run leaves it alone. */
  private isUnreadable = false;

  constructor(
    readonly path: string,
    private readonly logger: Logger,
    private readonly beforeMigration: (fromVersion: string, toVersion: string) => void,
  ) {
    this.open();
  }

  get values(): Readonly<Partial<Settings>> {
    return this.content;
  }

  change(edit: (values: Partial<Settings>) => void): void {
    edit(this.content);
    this.save();
  }

  clear(): void {
    this.content = emptyContent();
    this.save();
  }

  private open(): void {
    const text = this.read();
    if (text === undefined) return;
    const content = parseContent(text);
    if (content) {
      this.content = content;
      this.migrate();
    } else {
      this.logger.warn(`The settings file ${this.path} is not valid and is replaced by the defaults`);
      this.save();
    }
  }

  private read(): string | undefined {
    try {
      // Some editors put a byte order mark in front.
      return readFileSync(this.path, 'utf8').trimStart();
    } catch (error) {
      this.isUnreadable = (error as NodeJS.ErrnoException).code !== 'ENOENT';
      if (this.isUnreadable)
        this.logger.error(`The settings file cannot be read; this run uses the defaults: ${error}`);
      return undefined;
    }
  }

  private migrate(): void {
    for (const { version, migrate } of settingMigrations) {
      const fromVersion = this.content.migratedTo ?? '0.0.0';
      if (!isNewerVersion(version, fromVersion)) continue;
      this.beforeMigration(fromVersion, version);
      migrate(this.content);
      this.content.migratedTo = version;
      this.save();
    }
  }

  save(): void {
    try {
      if (this.isUnreadable) throw new Error(`${this.path} could not be read at the start`);
      saveOwnFile(this.path, `${JSON.stringify(this.content, null, 2)}\n`);
    } catch (error) {
      this.logger.error(`The settings cannot be saved and hold for this run only: ${error}`);
    }
  }
}
