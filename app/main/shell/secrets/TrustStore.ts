/*
 * Keeps the certificates a user has accepted in a map from fingerprint to entry and mirrors that
 * map to one sealed file. Opening merges what can be unsealed into the map and only then stores
 * the secret that saving needs, so additions made earlier hold in memory but are not written.
 * Lookups read the map alone. File work started by opening, adding or clearing runs through one
 * wrapper that logs a failure instead of throwing it to the caller.
 */
import { randomUUID } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import * as z from 'zod/mini';
import type { Certificate } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { saveOwnFile } from '../files/writeFileAtomically';
import { sealText, unsealText } from './sealedText';

const TRUSTED_CERTIFICATES_STORE_NAME = 'trusted-certs';
/**
 * The main file's name, `trusted-certs.bin`, does not start with this prefix, so a search for
 * set-aside files never returns it.
 */
const SET_ASIDE_PREFIX = `${TRUSTED_CERTIFICATES_STORE_NAME}.aside-`;

const entrySchema = z.object({
  subjectName: z.string(),
  issuerName: z.string(),
  validExpiry: z.number(),
  /** An entry without hosts holds for all. */
  hosts: z.optional(z.array(z.string())),
});
type Entry = z.infer<typeof entrySchema>;

/**
 * The certificates that the user trusts, and for which hosts. A file that this run's key does not open is never
 * overwritten: the credential store may fail just once, so the file is set aside and tried again at every start.
 */
export class TrustStore {
  private readonly entries = new Map<string, Entry>();
  private readonly path: string;
  private secret?: string;

  constructor(
    private readonly folder: string,
    private readonly logger: Logger,
  ) {
    this.path = join(folder, `${TRUSTED_CERTIFICATES_STORE_NAME}.bin`);
  }

  /** Until this has succeeded, nothing is saved. */
  open(secret: string): void {
    // An error in any step skips the steps after it. If the rename fails, the secret stays unset,
    // and later saves therefore cannot overwrite the unread file.
    this.attempt('opened', () => {
      // The filter also does the merging: each file that opens is taken into the map and listed
      // for deletion, while the others stay on disk. The main file comes afterwards, so its names
      // and expiry win for a fingerprint found in both.
      const recovered = this.filesSetAside().filter((file) => this.takeOver(file, secret));
      if (existsSync(this.path) && !this.takeOver(this.path, secret)) {
        renameSync(this.path, join(this.folder, SET_ASIDE_PREFIX + randomUUID()));
        this.logger.warn('The trusted certificates cannot be read; their file is set aside for the next start');
      }
      this.secret = secret;
      // Saved before the recovered files are deleted: if saving throws, they are still there for
      // the next start.
      if (recovered.length > 0) this.save();
      for (const file of recovered) rmSync(file);
    });
  }

  has(fingerprint: string, host: string): boolean {
    const entry = this.entries.get(fingerprint);
    // The host must match a listed one exactly. A known entry without a host list gives
    // `undefined` here and so counts as trusted for every host.
    return entry !== undefined && (entry.hosts?.includes(host) ?? true);
  }

  add({ fingerprint, subjectName, issuerName, validExpiry }: Certificate, host: string): void {
    // Merged outside the wrapper, so the trust holds for this run even if the file cannot be
    // written.
    this.merge(fingerprint, { subjectName, issuerName, validExpiry, hosts: [host] });
    this.attempt('saved', () => this.save());
  }

  /** Also removes what was set aside, which would otherwise come back. */
  clear(): void {
    this.entries.clear();
    this.attempt('removed', () => {
      // With `force`, a file that does not exist is no error, so clearing also works before
      // anything was saved.
      for (const file of [this.path, ...this.filesSetAside()]) rmSync(file, { force: true });
    });
  }

  private filesSetAside(): string[] {
    const names = existsSync(this.folder) ? readdirSync(this.folder) : [];
    return names.filter((name) => name.startsWith(SET_ASIDE_PREFIX)).map((name) => join(this.folder, name));
  }

  private takeOver(file: string, secret: string): boolean {
    try {
      // The whole content is unsealed and checked before the first merge, so a file with one bad
      // entry adds nothing.
      const content = z.parse(z.record(z.string(), entrySchema), JSON.parse(unsealText(readFileSync(file), secret)));
      for (const [fingerprint, entry] of Object.entries(content)) this.merge(fingerprint, entry);
      return true;
    } catch {
      return false;
    }
  }

  /**
   * Unites the hosts and takes the other fields from the new entry. Known hosts `['a']` and new
   * hosts `['a', 'b']` give `['a', 'b']`. If either side has no host list, the result has none, so
   * trust for all hosts is not narrowed by a later entry.
   */
  private merge(fingerprint: string, entry: Entry): void {
    const known = this.entries.get(fingerprint) ?? entry;
    const hosts = known.hosts && entry.hosts && [...new Set([...known.hosts, ...entry.hosts])];
    this.entries.set(fingerprint, { ...entry, hosts });
  }

  private save(): void {
    if (this.secret === undefined) throw new Error('Their file is not open');
    saveOwnFile(this.path, sealText(JSON.stringify(Object.fromEntries(this.entries)), this.secret));
  }

  private attempt(action: string, work: () => void): void {
    try {
      work();
    } catch (error) {
      this.logger.error(`The trusted certificates cannot be ${action}: ${error}`);
    }
  }
}
