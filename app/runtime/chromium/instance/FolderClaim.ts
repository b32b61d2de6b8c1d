import { createHash } from 'node:crypto';
import {
  closeSync,
  fstatSync,
  lstatSync,
  mkdirSync,
  openSync,
  readFileSync,
  readlinkSync,
  rmSync,
  statSync,
  symlinkSync,
} from 'node:fs';
import { lutimes, readlink } from 'node:fs/promises';
import { hostname, uptime } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { OtherComputer } from '../../api';
import { ignore } from '../../common/promises';
import { leaveLocksBehind } from '../engine/profile';

const BEAT_MS = 3000;
const LOOK_MS = 1000;
/** Several beats: a busy computer is late, and a network folder tells of changes late. */
const LOOKS = 12;
/** Whatever else may lie in the link's place must not keep the user out. */
const ATTEMPTS = 10;

interface Holder {
  text: string;
  name: string;
  /** How far the instance lock reaches that it holds. */
  reach: string;
  /** The number of the folder that it took, which a copy of the folder doesn't have. */
  folderId: string;
  /** When it last touched the link, and the reserve. */
  signsMs: [number, number];
}

/** The system since its start, and the part of its network in which names without a file are known. */
function findOwnReach(): string {
  let facts = hostname();
  try {
    facts = readFileSync('/proc/sys/kernel/random/boot_id', 'utf8') + readlinkSync('/proc/self/ns/net');
  } catch {
    // Only Linux tells them.
  }
  return createHash('sha256').update(facts).digest('hex').slice(0, 12);
}

function ifThere<Value>(read: () => Value): Value | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}

/**
 * A home on the network is one folder on several computers, and the instance lock reaches only its own. So whoever has that
 * lock also puts a link with its name into the folder, and touches it again and again: no computer can ask another whether it
 * lives, and not every network folder has locks. A link is made in one step, and needs no room on a full disk.
 */
export class FolderClaim {
  private readonly name = hostname();
  private readonly reach = findOwnReach();
  private text = '';
  private readonly path: string;
  private readonly browserLock: string;
  private silent: Holder | undefined;
  private timer: NodeJS.Timeout | undefined;
  private beatMs = 0;

  constructor(
    private readonly folder: string,
    private readonly onLost: () => void,
  ) {
    this.path = join(folder, 'running-on');
    this.browserLock = join(folder, 'engine/SingletonLock');
  }

  /** Only for who has the instance lock. Answers the computer that has the folder, unless it is this one now. */
  async take(): Promise<OtherComputer | undefined> {
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const holder = this.readHolder();
      if (holder && !this.isOwnLeftover(holder)) {
        const state = await this.watch(holder);
        if (state === 'gone') continue;
        const isSilent = state === 'silent';
        if (isSilent) this.silent = holder;
        if (!isSilent || !this.isKnownDead(holder)) return { name: holder.name, isSilent };
      }
      // The lock of its browser stays: that of a killed run may still be saving, and is waited for.
      if (holder) this.remove(this.path);
      if (this.write()) break;
    }
    return undefined;
  }

  /** Frees the folder from a computer that was found silent, unless it has stirred since. */
  forgetSilent(): void {
    const { silent } = this;
    const holder = this.readHolder();
    if (!silent || holder?.text !== silent.text || String(holder.signsMs) !== String(silent.signsMs)) return;
    this.clear();
    for (const name of ['engine', 'partitions']) ifThere(() => leaveLocksBehind(join(this.folder, name)));
  }

  release(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    if (ifThere(() => readlinkSync(this.path)) === this.text) this.clear();
  }

  private readHolder(): Holder | undefined {
    const text = ifThere(() => readlinkSync(this.path));
    if (text !== undefined) {
      const [, name = text, reach = '', folderId = ''] = /^(.*)-(\w*)\.?(\d*)$/.exec(text) ?? [];
      return { text, name, reach, folderId, signsMs: this.readSigns() };
    }
    // Earlier versions leave only their browser's lock here.
    const lock = ifThere(() => readlinkSync(this.browserLock));
    const name = lock?.replace(/-\d+$/, '');
    if (!lock || !name || name === this.name) return undefined;
    return { text: lock, name, reach: '', folderId: '', signsMs: this.readSigns() };
  }

  /** The reserve is touched every five seconds, too, but not on a full disk. Only of an opened file a network tells at once. */
  private readSigns(): [number, number] {
    const readReserve = () => {
      const file = openSync(join(this.folder, 'reserve'), 'r');
      const { mtimeMs } = fstatSync(file);
      closeSync(file);
      return mtimeMs;
    };
    return [ifThere(() => lstatSync(this.path).mtimeMs) ?? 0, ifThere(readReserve) ?? 0];
  }

  /** Within reach of our lock nobody else is alive, and of this name nobody who has not stirred since the system started. */
  private isOwnLeftover({ name, reach, signsMs }: Holder): boolean {
    return reach === this.reach || (name === this.name && Math.max(...signsMs) < Date.now() - uptime() * 1000);
  }

  /**
   * Of those that are silent. This computer itself, when its clock went back after a power cut or its network was another one,
   * and whoever had the folder from which this one was copied, such as a backup.
   */
  private isKnownDead({ name, folderId }: Holder): boolean {
    return name === this.name || (folderId !== '' && folderId !== this.readFolderId());
  }

  private readFolderId(): string {
    return String(ifThere(() => statSync(this.folder).ino) ?? '');
  }

  private async watch({ text, signsMs }: Holder): Promise<'gone' | 'alive' | 'silent'> {
    for (let look = 0; look < LOOKS; look++) {
      await pause(LOOK_MS);
      const holder = this.readHolder();
      if (holder?.text !== text) return 'gone';
      if (String(holder.signsMs) !== String(signsMs)) return 'alive';
    }
    return 'silent';
  }

  /** False when another computer was faster. */
  private write(): boolean {
    ifThere(() => mkdirSync(this.folder, { recursive: true, mode: 0o700 }));
    this.text = `${this.name}-${this.reach}.${this.readFolderId()}`;
    try {
      symlinkSync(this.text, this.path);
      this.beatLater();
      return true;
    } catch (error) {
      // A folder that takes no file is the engine's to complain of.
      return (error as NodeJS.ErrnoException).code !== 'EEXIST';
    }
  }

  private beatLater(): void {
    this.beatMs = Date.now();
    this.timer = setTimeout(() => void this.beat(), BEAT_MS).unref();
  }

  /** A computer that has slept may find that the user has gone on at another. */
  private async beat(): Promise<void> {
    const now = new Date();
    // Some network folders refuse it for links; there the reserve is the only sign.
    await lutimes(this.path, now, now).catch(ignore);
    const text = await readlink(this.path)
      // While the network is away, nobody can tell who has the folder.
      .catch((error) => (error.code === 'ENOENT' ? undefined : this.text));
    if (!this.timer) return;
    if (text === this.text) this.beatLater();
    // Tools that clean up remove links that lead nowhere. Nobody takes the folder from a computer that was never silent.
    else if (text !== undefined || now.getTime() - this.beatMs > LOOKS * LOOK_MS || !this.write()) this.onLost();
  }

  private clear(): void {
    for (const path of [this.path, this.browserLock]) this.remove(path);
  }

  private remove(path: string): void {
    ifThere(() => rmSync(path, { force: true }));
  }
}
