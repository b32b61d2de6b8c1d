import { randomBytes } from 'node:crypto';
import { appendFileSync, rmSync, statfsSync, statSync, truncateSync } from 'node:fs';
import { appendFile, truncate, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const MEGABYTE = 1024 * 1024;
const RESERVE_BYTES = 8 * MEGABYTE;
const FULL_BYTES = MEGABYTE;
/** The reserve must not be what fills the disk, and news of a full one must not come again and again. */
const AMPLE_BYTES = 128 * MEGABYTE;
const PAUSE_MS = 5000;
/** On a full disk there is nothing more to give up, and each try to take room again would be in the user's way. */
const FULL_PAUSE_MS = 60_000;
const TRIAL = randomBytes(64 * 1024);

function freeBytesAt(folder: string): number {
  const { bavail, bsize, blocks } = statfsSync(folder);
  // Some network folders do not say.
  return blocks > 0 ? bavail * bsize : Number.POSITIVE_INFINITY;
}

/**
 * A file that makes way when the disk is full. Measured: after nine writes that failed, one a second, the browser
 * deletes all page storage, and the sign-in and every unsent text with it. How much is left of a user's quota no figure
 * tells, so the file has to show again and again that it can grow.
 */
export class DiskReserve {
  private readonly file: string;
  private isFull = false;
  private hasStopped = false;
  private timer?: NodeJS.Timeout;

  constructor(
    private readonly folder: string,
    private readonly onFull: () => void,
    private readonly readFreeBytes = freeBytesAt,
  ) {
    this.file = join(folder, 'reserve');
  }

  /** Before the browser starts: on a full disk it could not. */
  start(): void {
    if (!this.hasRoom()) this.makeWay();
    this.lookLater();
  }

  stop(): void {
    this.hasStopped = true;
    clearTimeout(this.timer);
  }

  private lookLater(): void {
    if (this.hasStopped) return;
    this.timer = setTimeout(() => void this.look(), this.isFull ? FULL_PAUSE_MS : PAUSE_MS).unref();
  }

  private async look(): Promise<void> {
    if (!this.hasRoom()) this.makeWay();
    else if (!this.isKept() && this.freeBytes() >= AMPLE_BYTES) await this.write();
    this.lookLater();
  }

  private hasRoom(): boolean {
    return this.freeBytes() >= FULL_BYTES && (!this.isKept() || this.canGrow());
  }

  /** A host that was killed while it wrote leaves a part, which would make no way. */
  private isKept(): boolean {
    try {
      return statSync(this.file).size >= RESERVE_BYTES;
    } catch {
      return false;
    }
  }

  private canGrow(): boolean {
    try {
      appendFileSync(this.file, TRIAL);
      truncateSync(this.file, RESERVE_BYTES);
      return true;
    } catch {
      return false;
    }
  }

  private async write(): Promise<void> {
    // Not of zeros, for which some disks keep no room.
    const bytes = randomBytes(RESERVE_BYTES);
    try {
      await writeFile(this.file, bytes);
      // As much again has to be free, or the reserve would be what uses up the quota.
      await appendFile(this.file, bytes);
      await truncate(this.file, RESERVE_BYTES);
      this.isFull = false;
    } catch {
      this.makeWay();
    }
  }

  private makeWay(): void {
    try {
      rmSync(this.file, { force: true });
    } catch {
      // After a fault a disk may let nothing be changed any more.
    }
    if (this.isFull) return;
    this.isFull = true;
    this.onFull();
  }

  private freeBytes(): number {
    try {
      return this.readFreeBytes(this.folder);
    } catch {
      return Number.POSITIVE_INFINITY;
    }
  }
}
