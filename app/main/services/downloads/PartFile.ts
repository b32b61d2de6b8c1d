import { randomBytes } from 'node:crypto';
import { closeSync, createWriteStream, openSync, rmSync, type WriteStream } from 'node:fs';
import { rename } from 'node:fs/promises';
import { join } from 'node:path';

/** A file on its way. It gets its name only when it is whole, and never one that another file has. */
export class PartFile {
  readonly stream: WriteStream;
  private readonly path: string;
  private claimed: string | undefined;

  constructor(private readonly folder: string) {
    this.path = join(folder, `download-${randomBytes(4).toString('hex')}.part`);
    // Opened at once, so that it cannot come into being after it was removed.
    this.stream = createWriteStream(this.path, { fd: openSync(this.path, 'wx'), highWaterMark: 1024 * 1024 });
  }

  /**
   * Answers the path. The name is claimed with an empty file first, as a rename would replace without asking. Replacing
   * has the system write out the whole file, which must not hold up the windows.
   */
  async publish(name: string): Promise<string> {
    const target = join(this.folder, name);
    closeSync(openSync(target, 'wx'));
    this.claimed = target;
    await rename(this.path, target);
    this.claimed = undefined;
    return target;
  }

  /** Does nothing to a published file. */
  discard(): void {
    this.stream.destroy();
    for (const path of [this.path, this.claimed]) if (path) rmSync(path, { force: true });
  }
}
