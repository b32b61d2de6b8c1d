import { randomBytes } from 'node:crypto';
import { existsSync, rmSync, statfsSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { ignore } from '../../common/promises';

const MEGABYTE = 1024 * 1024;
const RESERVE_BYTES = 8 * MEGABYTE;
const FULL_BYTES = MEGABYTE;
/** The reserve must not be what fills the disk, and news of a full one must not come again and again. */
const AMPLE_BYTES = 128 * MEGABYTE;
const LOOK_AGAIN_MS = 2000;

function freeBytesAt(folder: string): number {
  const { bavail, bsize, blocks } = statfsSync(folder);
  // Some network folders do not say.
  return blocks > 0 ? bavail * bsize : Number.POSITIVE_INFINITY;
}

/**
 * A file that makes way when the disk is full. Measured: after nine writes that failed, one a second, the browser
 * deletes all page storage, and the sign-in and every unsent text with it.
 */
export class DiskReserve {
  private readonly file: string;
  private isFull = false;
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
    this.makeWay();
    this.timer = setInterval(() => this.look(), LOOK_AGAIN_MS).unref();
  }

  stop(): void {
    clearInterval(this.timer);
  }

  private look(): void {
    this.makeWay();
    if (this.freeBytes() < AMPLE_BYTES) return;
    this.isFull = false;
    // Not of zeros, for which some disks keep no room.
    if (!existsSync(this.file)) writeFile(this.file, randomBytes(RESERVE_BYTES)).catch(ignore);
  }

  private makeWay(): void {
    if (this.isFull || this.freeBytes() >= FULL_BYTES) return;
    this.isFull = true;
    rmSync(this.file, { force: true });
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
