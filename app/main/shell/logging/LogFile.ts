import { closeSync, mkdirSync, openSync, renameSync, statSync, writeSync } from 'node:fs';
import { dirname } from 'node:path';

/**
 * A file that never passes its size limit: a full one takes the place of the one old file. Writes are synchronous,
 * so the last lines before a crash are there, and the file is opened for each, as a second process may set it aside.
 */
export class LogFile {
  private isFailing = false;

  constructor(
    private readonly path: string,
    private readonly maxSizeBytes: number,
  ) {}

  /** Never throws: a log that can't be written must not stop the application. */
  append(text: string): void {
    try {
      const bytes = Buffer.from(text).subarray(0, this.maxSizeBytes);
      this.makeRoom(bytes.length);
      const file = openSync(this.path, 'a', 0o600);
      try {
        writeSync(file, bytes);
      } finally {
        closeSync(file);
      }
      this.isFailing = false;
    } catch (error) {
      if (!this.isFailing) console.error(`The log cannot be written: ${error}`);
      this.isFailing = true;
    }
  }

  private makeRoom(neededBytes: number): void {
    const sizeBytes = statSync(this.path, { throwIfNoEntry: false })?.size;
    if (sizeBytes === undefined) mkdirSync(dirname(this.path), { recursive: true, mode: 0o700 });
    else if (sizeBytes + neededBytes > this.maxSizeBytes)
      renameSync(this.path, this.path.replace(/\.log$/, '.old.log'));
  }
}
