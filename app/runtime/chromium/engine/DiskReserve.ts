import { randomBytes } from 'node:crypto';
import { rmSync, statfsSync, statSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { ignore } from '../../common/promises';

const MEGABYTE = 1024 * 1024;
const RESERVE_BYTES = 8 * MEGABYTE;
const FULL_BYTES = MEGABYTE;
/** The reserve must not be what fills the disk, and news of a full one must not come again and again. */
const AMPLE_BYTES = 128 * MEGABYTE;
const SHORTEST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;
/** Hardly a disk fills faster. While there is much room, a look every two seconds would be a third of all that an idle host does. */
const BYTES_PER_MS = 4 * MEGABYTE;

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
  private isWriting = false;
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
    this.lookLater(0);
  }

  stop(): void {
    clearTimeout(this.timer);
  }

  private lookLater(freeBytes: number): void {
    const pauseMs = Math.min(Math.max(freeBytes / BYTES_PER_MS, SHORTEST_PAUSE_MS), LONGEST_PAUSE_MS);
    this.timer = setTimeout(() => this.look(), pauseMs).unref();
  }

  private look(): void {
    const freeBytes = this.makeWay();
    this.lookLater(freeBytes);
    if (freeBytes < AMPLE_BYTES) return;
    this.isFull = false;
    // A host that was killed while it wrote leaves a part, which would make no way.
    const keptBytes = statSync(this.file, { throwIfNoEntry: false })?.size;
    if (!this.isWriting && keptBytes !== RESERVE_BYTES) void this.write();
  }

  private async write(): Promise<void> {
    this.isWriting = true;
    // Not of zeros, for which some disks keep no room.
    await writeFile(this.file, randomBytes(RESERVE_BYTES)).catch(ignore);
    this.isWriting = false;
    // The disk has become full meanwhile, and what was removed then may have been written only now.
    if (this.isFull) rmSync(this.file, { force: true });
  }

  /** Answers how many bytes were free before. */
  private makeWay(): number {
    const freeBytes = this.freeBytes();
    if (!this.isFull && freeBytes < FULL_BYTES) {
      this.isFull = true;
      rmSync(this.file, { force: true });
      this.onFull();
    }
    return freeBytes;
  }

  private freeBytes(): number {
    try {
      return this.readFreeBytes(this.folder);
    } catch {
      return Number.POSITIVE_INFINITY;
    }
  }
}
