import { randomInt } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CallSnapshot } from './CallSnapshot';
import { Mishaps } from './Mishaps';
import { emptyRecord, type Mail, type ServerRecord } from './ServerRecord';
import { type ClientLine, Lines } from './socket/Lines';
import { openStore, schemaVersionOf } from './store/openStore';
import type { Store } from './store/Store';
import { Tokens, tokenTables } from './Tokens';
import { Users, userTables } from './Users';

export interface LocalServerOptions {
  /** A free one when absent. */
  port?: number;
  /** Where the database and the files outlive the process. Without it they last as long as the server. */
  folder?: string;
  version?: string;
  /** Tells this server from another on the same port. */
  mark?: string;
  /** What "/updates/" serves: packages and their feed. */
  updatesFolder?: string;
  /** Serves https with this key and certificate. */
  tls?: { key: string | Buffer; cert: string | Buffer };
  /** Pages that may speak to the server, besides the application's and the server's own. */
  origins?: string[];
  /** For people rather than tests: it begins with the samples, sample people answer, and no record is kept. */
  isDemo?: boolean;
  /** Hears the one-time codes that a real server would mail. */
  onMail?: (mail: Mail) => void;
}

/** What an area keeps in the store. */
export interface StoredArea {
  /** CREATE statements. A change here sets the data of earlier runs aside. */
  tables?: string;
  /** What every server begins with, also in tests: keep it small. */
  seed?(state: ServerState): void;
  /** The lived-in organisation that a newcomer meets. Tests get it by the knob `addSamples`. */
  samples?(state: ServerState): void;
  /** The area's share of the large account. */
  bulk?(state: ServerState, chatCount: number): void;
  /** A user's first line has logged in, or the last one has gone. */
  onPresence?(state: ServerState, userId: string, isOnline: boolean): void;
  /** A client has logged in, be it the user's first or another. */
  onArrival?(state: ServerState, line: ClientLine): void;
  /** A call has begun, changed or ended. Runs inside that change, after the call's own events. */
  onCallChange?(state: ServerState, call: CallSnapshot): void;
}

const FACT_TABLES = 'CREATE TABLE facts (name TEXT PRIMARY KEY, value TEXT NOT NULL);';
const TOKEN_LIFETIME_SECONDS = 3600;

/** What all areas share. Their own state lies in the store, or in a `perServer`. */
export class ServerState {
  readonly record = emptyRecord();
  readonly mishaps = new Mishaps();
  readonly lines = new Lines(
    (userId, isOnline) => this.tellAreas((area) => area.onPresence?.(this, userId, isOnline)),
    (line) => this.tellAreas((area) => area.onArrival?.(this, line)),
  );
  readonly endings: (() => unknown)[] = [];
  readonly store: Store;
  readonly users: Users;
  readonly tokens: Tokens;
  /** Where the listener has put the server, and the areas' sites. */
  port = 0;
  readonly sitePorts = new Map<string, number>();
  tokenLifetimeSeconds = TOKEN_LIFETIME_SECONDS;
  clockOffsetMs = 0;
  isClosed = false;
  private files?: string;

  constructor(
    private readonly areas: readonly StoredArea[],
    readonly options: LocalServerOptions,
  ) {
    const tables = [FACT_TABLES, userTables, tokenTables, ...areas.map((area) => area.tables ?? '')].join('');
    const schemaVersion = schemaVersionOf(tables);
    const { store, isNew } = openStore(options.folder, schemaVersion);
    this.store = store;
    this.users = new Users(store, (userId) => this.lines.isOnline(userId));
    this.tokens = new Tokens(
      store,
      () => this.tokenLifetimeSeconds,
      (token) => this.noteSecret(token),
    );
    if (isNew) {
      store.change(() => {
        store.define(`${tables} PRAGMA user_version = ${schemaVersion}`);
        this.seed();
      });
    }
    this.noteSecret(this.password);
  }

  /** Everybody's, drawn once for an installation. */
  get password(): string {
    return this.fact('password', makePassword);
  }

  /** Where areas keep files. It is made at first use. */
  get filesFolder(): string {
    const { folder } = this.options;
    this.files ??= folder ? join(folder, 'files') : mkdtempSync(join(tmpdir(), 'nerlo-server-'));
    mkdirSync(this.files, { recursive: true });
    return this.files;
  }

  /** The time that records are stamped with; a knob can move it. */
  now(): number {
    return Date.now() + this.clockOffsetMs;
  }

  /** A value that is made once and then kept in the store. */
  fact(name: string, make: () => string): string {
    const known = this.store.value<string>('SELECT value FROM facts WHERE name = ?', name);
    if (known !== undefined) return known;
    const value = make();
    this.store.run('INSERT INTO facts VALUES (?, ?)', name, value);
    return value;
  }

  /** Goes out when the running change is committed. */
  sendTo(userIds: string | string[], event: string, payload?: unknown): void {
    this.sendToLines(
      [userIds].flat().flatMap((userId) => this.lines.of(userId)),
      event,
      payload,
    );
  }

  sendToLines(lines: ClientLine[], event: string, payload?: unknown): void {
    if (lines.length === 0) return;
    this.store.afterCommit(() => {
      for (const line of lines) if (!this.mishaps.withholds(event, line.userId)) line.send(event, payload);
    });
  }

  sendToAll(event: string, payload?: unknown): void {
    this.sendTo(this.lines.onlineUserIds(), event, payload);
  }

  tellCallChange(call: CallSnapshot): void {
    for (const area of this.areas) area.onCallChange?.(this, call);
  }

  sendMail(mail: Mail): void {
    this.noteSecret(mail.code);
    this.store.afterCommit(() => {
      this.note('mails', mail);
      this.options.onMail?.(mail);
    });
  }

  /** Gives the entry's position. */
  note<List extends keyof ServerRecord>(list: List, entry: ServerRecord[List][number]): number {
    return this.options.isDemo ? -1 : (this.record[list] as unknown[]).push(entry) - 1;
  }

  noteSecret(secret: string | undefined): void {
    if (secret && !this.record.secrets.includes(secret)) this.note('secrets', secret);
  }

  addSamples(): void {
    this.once('samples', (area) => area.samples?.(this));
  }

  addLargeAccount(chatCount: number): void {
    this.once('largeAccount', (area) => area.bulk?.(this, chatCount));
  }

  /** Keeps the password and the link codes, which callers hold. */
  reset(): void {
    void this.forget();
    Object.assign(this.record, emptyRecord());
    this.tokenLifetimeSeconds = TOKEN_LIFETIME_SECONDS;
    this.clockOffsetMs = 0;
    if (this.files) rmSync(this.files, { recursive: true, force: true });
    this.store.change(() => {
      this.store.run('PRAGMA defer_foreign_keys = ON');
      for (const table of this.store.tableNames()) if (table !== 'facts') this.store.run(`DELETE FROM ${table}`);
      this.store.run("DELETE FROM facts WHERE value = 'added'");
      this.seed();
    });
    this.noteSecret(this.password);
  }

  async close(): Promise<void> {
    if (this.isClosed) return;
    this.isClosed = true;
    await this.forget();
    this.store.close();
    if (this.files && !this.options.folder) rmSync(this.files, { recursive: true, force: true });
  }

  private forget(): Promise<unknown> {
    this.mishaps.clear();
    this.lines.clear();
    return Promise.all(this.endings.splice(0).map((end) => end()));
  }

  private seed(): void {
    for (const area of this.areas) area.seed?.(this);
    if (this.options.isDemo) this.addSamples();
  }

  private once(name: string, step: (area: StoredArea) => void): void {
    this.store.change(() =>
      this.fact(name, () => {
        this.areas.forEach(step);
        return 'added';
      }),
    );
  }

  private tellAreas(tell: (area: StoredArea) => void): void {
    try {
      this.store.change(() => this.areas.forEach(tell));
    } catch (error) {
      console.error('The local server failed on a change of presence', error);
    }
  }
}

/** Easy to type, yet not the same everywhere: every program on this machine can reach the server. */
function makePassword(): string {
  const letter = (letters: string) => letters.charAt(randomInt(letters.length));
  const word = () => [1, 2, 3].map(() => letter('bdfgkmnprstvz') + letter('aeiou')).join('');
  return `${word()}-${word()}`;
}
