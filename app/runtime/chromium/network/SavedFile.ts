/*
 * Turns a file the browser is still writing into a stream. Progress events set `state`; `_read`
 * starts `advance`, which reads from `position` on and pushes what it finds. With nothing new it
 * sets `isWaiting`, and the next event calls `_read` again. The stream ends at an empty read of a
 * completed file and fails once the download has broken off.
 */
import { open, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import type { Protocol } from 'devtools-protocol';
import type { Off } from '../../api';
import { ignore } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { quietFolderOf } from '../engine/quietDownloads';

type State = Protocol.Browser.DownloadProgressEvent['state'];

const CHUNK_BYTES = 1024 * 1024;

function savingFolderOf(folder: string): string {
  return join(folder, 'downloads');
}

/** Has the browser save what its pages offer. */
export async function saveDownloads({ browser, folder }: Engine): Promise<void> {
  const downloadPath = savingFolderOf(folder);
  // What a killed host has left.
  await rm(downloadPath, { recursive: true, force: true });
  await browser.send('Extensions.loadUnpacked', { path: quietFolderOf(folder) }).catch(ignore);
  // `allowAndName` names each file by its `guid`, from which `SavedFile` builds its path.
  await browser.send('Browser.setDownloadBehavior', { behavior: 'allowAndName', downloadPath, eventsEnabled: true });
}

/** A file that the browser is saving, read while it grows. Destroyed or read to its end, it is gone. */
export class SavedFile extends Readable {
  private readonly browser: Link;
  private readonly path: string;
  private readonly offs: Off[];
  private state: State = 'inProgress';
  private announcedBytes: number | undefined;
  private receivedBytes = 0;
  private position = 0;
  private isWaiting = false;

  constructor(
    { browser, folder }: Engine,
    private readonly guid: string,
  ) {
    super();
    this.browser = browser;
    this.path = join(savingFolderOf(folder), guid);
    this.offs = [
      browser.on('Browser.downloadProgress', (progress) => progress.guid === guid && this.follow(progress)),
      browser.on('closed', () => this.report('canceled')),
    ];
    // Whoever gives it up does not listen any more.
    this.on('error', ignore);
  }

  /** The browser asks anew for what has broken off, and may be given another file. */
  private follow({ state, receivedBytes, totalBytes }: Protocol.Browser.DownloadProgressEvent): void {
    // The first total stays the measure: 500 announced and 300 received at completion is another
    // file. At 0 the size is unknown and is not compared.
    this.announcedBytes ??= totalBytes;
    const isOther = state === 'completed' && this.announcedBytes > 0 && receivedBytes !== this.announcedBytes;
    const hasBrokenOff = this.state === 'canceled' || isOther || receivedBytes < this.receivedBytes;
    this.receivedBytes = receivedBytes;
    this.report(hasBrokenOff ? 'canceled' : state);
  }

  private report(state: State): void {
    this.state = state;
    if (this.isWaiting) this._read();
  }

  override _read(): void {
    // Cleared first, so an event during the read does not start a second `advance`.
    this.isWaiting = false;
    this.advance().catch((error) => this.destroy(error));
  }

  private async advance(): Promise<void> {
    // Taken before the read: bytes may still be written until the state turns to `completed`, so
    // an empty read proves the end just if the file was complete beforehand.
    const { state } = this;
    if (state === 'canceled') throw new Error('The browser did not get the whole file');
    const chunk = await this.readChunk().catch((error) => {
      // In progress the file may not exist yet, so that counts as nothing new.
      if (state === 'completed') throw error;
    });
    if (chunk?.length) {
      this.position += chunk.length;
      this.push(chunk);
    } else if (state === 'completed') {
      this.push(null);
    } else if (state === this.state) {
      this.isWaiting = true;
    } else {
      // The event came during the read and woke nobody, and no other may follow, so it looks again
      // at once.
      this._read();
    }
  }

  private async readChunk(): Promise<Buffer> {
    // The browser drops the suffix when it has finished, perhaps between the two attempts to open.
    const file = await open(`${this.path}.crdownload`).catch(() => open(this.path));
    try {
      const buffer = Buffer.allocUnsafe(CHUNK_BYTES);
      const { bytesRead } = await file.read(buffer, 0, CHUNK_BYTES, this.position);
      return buffer.subarray(0, bytesRead);
    } finally {
      await file.close();
    }
  }

  override async _destroy(error: Error | null, done: (error: Error | null) => void): Promise<void> {
    // Cancelling may cause progress events of its own, which must not reach `report` any more.
    for (const off of this.offs) off();
    await this.browser.send('Browser.cancelDownload', { guid: this.guid }).catch(ignore);
    await rm(this.path, { force: true }).catch(ignore);
    done(error);
  }
}
