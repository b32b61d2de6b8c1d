/*
 * Checks a signed feed for a higher version, downloads the release, verifies its hash and leaves
 * it to be installed before a relaunch. checkForUpdates has to succeed first, because it stores
 * the release that downloadUpdate and quitAndInstall work on. The public commands run inside
 * attempt, which turns a failure into an error event and discards the download, so callers learn
 * the outcome from events and not from a rejected promise. Both the feed and the release file come
 * through fetch, which limits their size and the time without data.
 */
import { EventEmitter } from 'node:events';
import { createWriteStream, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import type { DesktopRuntime } from '../../../runtime/api';
import { buildSettings } from '../../../shared/buildSettings';
import { UpdaterEvent } from '../../shell/channels';
import type { ConfigService } from '../../shell/config/ConfigService';
import { inject, injectable, TYPES } from '../../shell/container';
import type { ApplicationStateService } from '../../shell/state/ApplicationStateService';
import { throttle } from '../../shell/timing/throttle';
import { feedFolder } from './feedFolder.mjs';
import { FEED_ADDRESS_FILE, FEED_FILE, isHigher, type Release, readFeed, sha512Of, UpdateFailure } from './release';

export interface DownloadProgress {
  bytesPerSecond: number;
  percent: number;
  transferred: number;
  total: number;
}

export type UpdaterEvents = {
  [UpdaterEvent.CheckingForUpdate]: [];
  [UpdaterEvent.UpdateNotAvailable]: [Release];
  [UpdaterEvent.UpdateAvailable]: [Release];
  [UpdaterEvent.DownloadProgress]: [DownloadProgress];
  [UpdaterEvent.UpdateDownloaded]: [Release];
  [UpdaterEvent.UpdateCancelled]: [Release];
  [UpdaterEvent.Error]: [error: unknown, message: string];
};

const LARGEST_FEED_BYTES = 65_536;
/**
 * Limits the pause between chunks, not the whole download: a slow transfer may take far longer as
 * long as data keeps coming.
 */
const SILENCE_LIMIT_MS = 60_000;
const REPORT_INTERVAL_MS = 500;

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));
const unusable = (message: string) => new UpdateFailure('update_unusable', message);

/**
 * Finds, fetches and installs a release, each on command only; results come as events. Nothing reaches the installer
 * but a higher version whose bytes the signed feed vouches for.
 */
@injectable()
export class ApplicationUpdater extends EventEmitter<UpdaterEvents> {
  /**
   * Set by a check that found a higher version, and cleared by one that did not. A check that
   * fails leaves it as it was.
   */
  private available?: Release;
  /**
   * Present while a download runs, so that further commands can share its promise.
   */
  private downloading?: Promise<void>;

  constructor(
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
    @inject(TYPES.ConfigService) private readonly config: ConfigService,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
  ) {
    super();
  }

  get feedAddressFile(): string {
    return join(this.config.applicationPath, '..', FEED_ADDRESS_FILE);
  }

  checkForUpdates(): Promise<void> {
    return this.attempt(async () => {
      this.emit(UpdaterEvent.CheckingForUpdate);
      // The limit holds while the text is still arriving, before anything is parsed. readFeed then
      // throws for a malformed feed or a signature that does not match, so an unsigned version
      // number is never compared.
      const release = readFeed(await text(this.fetch(FEED_FILE, LARGEST_FEED_BYTES)), buildSettings.updatePublicKey);
      // Numbers are compared as numbers: 1.10.0 is higher than 1.9.0, though plain text order
      // would say otherwise. An equal version is not an update.
      this.available = isHigher(release.version, this.config.releaseVersion) ? release : undefined;
      // What an earlier run fetched is installed by now, or withdrawn.
      if (!this.available) this.discardDownload();
      this.emit(this.available ? UpdaterEvent.UpdateAvailable : UpdaterEvent.UpdateNotAvailable, release);
    });
  }

  /** The box and the menu may both ask for it: a second command joins the first. */
  downloadUpdate(): Promise<void> {
    // Assigned before any waiting, so a second call finds the promise and does not start another
    // transfer into the same folder.
    this.downloading ??= this.attempt(async () => {
      const release = this.availableRelease();
      // A whole file from an earlier download is used again without a transfer. A fresh one is
      // verified after saving, so the event is raised for matching bytes only.
      if (!(await this.isIntact(release))) {
        await this.save(release);
        await this.verify(release);
      }
      this.emit(UpdaterEvent.UpdateDownloaded, release);
    }).finally(() => {
      // Cleared after success and failure alike; otherwise later commands would get the finished
      // promise and do nothing.
      this.downloading = undefined;
    });
    return this.downloading;
  }

  /** The file may have lain there for days, so it is checked again, and before anything is closed. */
  quitAndInstall(): Promise<void> {
    return this.attempt(async () => {
      const release = this.availableRelease();
      // A mismatch throws here, before the installer is given a path and before the application
      // starts to close.
      await this.verify(release);
      // Has to be registered before the relaunch is asked for.
      this.runtime.app.installBeforeRelaunch(this.pathOf(release));
      await this.applicationState.handleApplicationRelaunch();
    });
  }

  /** Why the system did not install what the last run has left to it. Answers once. */
  takeRefusal(): string | undefined {
    try {
      // The refusal lies in the download folder, so discardDownload would remove it too. It has to
      // be taken before a check or a download clears that folder.
      const name = readdirSync(this.folder).find((name) => name.endsWith('.refused'));
      if (!name) return undefined;
      const path = join(this.folder, name);
      const reason = readFileSync(path, 'utf8');
      // Removing the file is what makes the answer come once. If that fails, the catch gives
      // undefined, as it does when the folder does not exist.
      rmSync(path);
      return reason;
    } catch {
      return undefined;
    }
  }

  private async attempt(work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      // Discarded before the event is raised, so listeners hear of the failure when the file has
      // already been dealt with.
      this.discardDownload();
      this.emit(UpdaterEvent.Error, error, messageOf(error));
    }
  }

  private availableRelease(): Release {
    if (!this.available) throw new Error('No update is available');
    return this.available;
  }

  private async save(release: Release): Promise<void> {
    // Removes the whole folder, so no file of another release or half a file stays beside the new
    // one.
    this.discardDownload();
    // The mode leaves the folder to its owner alone where the system uses such permissions.
    mkdirSync(this.folder, { recursive: true, mode: 0o700 });
    const total = release.size;
    const startedAt = Date.now();
    const report = throttle((transferred: number) => {
      // With 5,000,000 of 20,000,000 bytes after 2,000 ms this gives 2,500,000 bytes per second
      // and 25 percent. The minimum of 1 ms avoids a division by zero at the very start.
      const bytesPerSecond = Math.round((transferred * 1000) / Math.max(Date.now() - startedAt, 1));
      const percent = Math.floor((transferred * 100) / total);
      this.emit(UpdaterEvent.DownloadProgress, { bytesPerSecond, percent, transferred, total });
    }, REPORT_INTERVAL_MS);
    // An exit in the middle of the download removes the partial file and reports a cancellation
    // instead of an error.
    const stopGuarding = this.runtime.app.once('willExit', () => {
      this.discardDownload();
      this.emit(UpdaterEvent.UpdateCancelled, release);
    });
    try {
      await pipeline(this.fetch(release.file, total, report), createWriteStream(this.pathOf(release)));
    } finally {
      // Without these two a held-back report could follow the outcome, and a later exit would
      // delete a finished download.
      report.cancel();
      stopGuarding();
    }
  }

  /**
   * Yields the body chunk by chunk, so a large file is never held in memory as a whole. As a
   * generator it does nothing until it is read.
   */
  private async *fetch(name: string, limitBytes: number, onProgress?: (receivedBytes: number) => void) {
    // The address is read again for each request. A failure here or in feedFolder lies outside the
    // try, so it passes on as a plain error and not as an UpdateFailure.
    const address = /^url:(.*)/m.exec(readFileSync(this.feedAddressFile, 'utf8'))?.[1] ?? '';
    const url = new URL(name, feedFolder(address.trim()));
    const request = new AbortController();
    const silence = setTimeout(() => request.abort(new Error('The update server has gone silent')), SILENCE_LIMIT_MS);
    try {
      const response = await this.runtime.sessions.default.fetch(url.href, { signal: request.signal });
      if (!response.ok) throw unusable(`The update server answers ${response.status} for ${name}`);
      let receivedBytes = 0;
      for await (const chunk of response.body ?? []) {
        // Each chunk starts the countdown again.
        silence.refresh();
        receivedBytes += chunk.length;
        // Checked before the chunk is passed on, so no more than the limit is written and progress
        // stays at or below 100 percent. Exactly the limit is still accepted.
        if (receivedBytes > limitBytes) throw unusable(`${name} is larger than it may be`);
        onProgress?.(receivedBytes);
        yield chunk;
      }
    } catch (error) {
      if (error instanceof UpdateFailure) throw error;
      // The signal has a reason here only if the timer has aborted the request; then its message
      // tells more than the general abort error.
      throw new UpdateFailure('update_server_unreachable', messageOf(request.signal.reason ?? error));
    } finally {
      clearTimeout(silence);
      // Also runs when the reader stops early, for instance because writing failed, and then ends
      // the request that nobody reads any more.
      request.abort();
    }
  }

  private async isIntact(release: Release): Promise<boolean> {
    // A file that is missing or cannot be read gives undefined, which equals no hash, so it counts
    // as not intact.
    return (await sha512Of(this.pathOf(release)).catch(() => undefined)) === release.sha512;
  }

  private async verify(release: Release): Promise<void> {
    if (!(await this.isIntact(release))) throw unusable(`${release.file} is not the file that the feed describes`);
  }

  private get folder(): string {
    return join(this.runtime.app.folder('userData'), 'updates');
  }

  private pathOf({ file }: Release): string {
    return join(this.folder, file);
  }

  private discardDownload(): void {
    try {
      rmSync(this.folder, { recursive: true, force: true });
    } catch {
      // What cannot be removed is never installed unchecked.
    }
  }
}
