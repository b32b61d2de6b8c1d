/*
 * Runs one browser process for a session and routes cookies, downloads, requests and permissions
 * through it. Callers get the process from `engine()`, which starts it on first need; `use` also
 * counts them as users, so that a lasting partition's process is stopped a minute after the last
 * has let go. Starts and stops queue on `settled`, so a new process waits until the old one has
 * left the folder. A download goes to the request that awaits its frame, to the listeners of
 * `download`, or is cancelled.
 */
import { createHash } from 'node:crypto';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { CaptureSource, Contents, MediaPermission, Off, Session } from '../../api';
import { APP_ORIGIN } from '../../common/BaseApplication';
import { BaseSession } from '../../common/BaseSession';
import { ignore, messageOf } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { cacheFolderOf, keepSpellCheckLanguages } from '../engine/profile';
import { browserCookies } from './browserCookies';
import type { Judge } from './certificates';
import { type BrowserRequest, type FetchOptions, fetchInBrowser, requestInBrowser } from './requestInBrowser';
import { SavedFile, saveDownloads } from './SavedFile';
import { SessionCookies } from './SessionCookies';
import { sessionFetch } from './sessionFetch';

const IDLE_LIMIT_MS = 60_000;
const REMEMBERED_REFUSALS = 100;
const ASKED_PERMISSIONS = ['camera', 'microphone', 'notifications', 'geolocation'];

interface SessionWorld extends Judge {
  userDataFolder(): string;
  startEngine(folder: string): Promise<Engine>;
  onEngineLost(): void;
}

/**
 * Every session has a browser process of its own, so an outside page shares nothing with the application's pages,
 * not even the way to their origin. A lasting partition's process runs only while it is needed.
 */
export class ChromiumSession extends BaseSession implements Session {
  readonly cookies = browserCookies((work) => this.use((engine) => work(engine.browser)));
  readonly sessionCookies = new SessionCookies();
  screenGrant: { to: Contents; source: CaptureSource; withSound: boolean } | undefined;
  /**
   * Set as soon as a start is asked for and cleared as soon as a stop is, so it does not tell
   * whether the process is up.
   */
  private running: Promise<Engine> | undefined;
  /**
   * Settles when the latest stop is through, and does not reject, since a failed stop must not
   * block later starts.
   */
  private settled: Promise<unknown> = Promise.resolve();
  private users = 0;
  /** Addresses, and the ids of windows that a page tried to open. */
  private refusals: string[] = [];
  /** By the frame that asks for them on behalf of the host. */
  private readonly awaitedFiles = new Map<string, (content: SavedFile) => void>();
  private idleTimer: NodeJS.Timeout | undefined;
  /**
   * By origin, and kept here because a new browser process is told them again in `start`.
   */
  private readonly media = new Map<string, Partial<Record<string, boolean>>>();

  constructor(
    partition: string | undefined,
    private readonly world: SessionWorld,
  ) {
    super(partition);
    if (partition !== undefined) return;
    const all = [...ASKED_PERMISSIONS, 'clipboard-read'].map((name) => [name, true]);
    this.media.set(APP_ORIGIN, Object.fromEntries(all));
  }

  private get isPassing(): boolean {
    // Compared with `false` because no partition gives `undefined`: `persist:mail` and no
    // partition keep their folder, `login` loses it.
    return this.partition?.startsWith('persist:') === false;
  }

  get folder(): string {
    if (this.partition === undefined) return join(this.world.userDataFolder(), 'engine');
    const name = createHash('sha256').update(this.partition).digest('hex').slice(0, 16);
    return join(this.world.userDataFolder(), 'partitions', name);
  }

  engine(): Promise<Engine> {
    if (this.running) return this.running;
    const running = this.settled.then(() => this.start());
    // Kept before the start has finished, so that callers in the meantime share one process.
    this.running = running;
    running.catch(() => {
      // A failed start is forgotten so that the next call tries anew, unless a stop and a newer
      // start have already replaced it.
      if (this.running === running) this.running = undefined;
    });
    return running;
  }

  private async start(): Promise<Engine> {
    // A host that was killed did not get to the removal in `stop`.
    if (this.isPassing) await this.removeFolder(this.folder);
    const engine = await this.world.startEngine(this.folder);
    engine.once('lost', () => {
      void this.stop();
      this.world.onEngineLost();
    });
    await this.watchDownloads(engine);
    // Denied for everybody first: the browser would ask in a bubble of its own.
    for (const name of ASKED_PERMISSIONS) {
      engine.browser.tell('Browser.setPermission', { permission: { name }, setting: 'denied' });
    }
    for (const origin of this.media.keys()) this.applyMedia(engine.browser, origin).catch(ignore);
    return engine;
  }

  /** Keeps the process running until the answer is called. */
  hold(): Off {
    this.users++;
    clearTimeout(this.idleTimer);
    return () => {
      // Each holder must call this once: a second call would count off somebody else. Other
      // sessions than `persist:` ones run on until they are stopped.
      if (--this.users > 0 || !this.partition?.startsWith('persist:')) return;
      this.idleTimer = setTimeout(() => void this.stop(), IDLE_LIMIT_MS).unref();
    };
  }

  private async use<Result>(work: (engine: Engine) => Promise<Result>): Promise<Result> {
    const release = this.hold();
    try {
      return await work(await this.engine());
    } finally {
      release();
    }
  }

  /** `afterwards` runs while no process has the folder. */
  stop(afterwards?: () => Promise<void>): Promise<void> {
    // Taken out before any waiting, so an `engine()` call from now on starts a new process, behind
    // this stop in the queue.
    const { running } = this;
    this.running = undefined;
    const stopping = this.settled.then(async () => {
      await (await running?.catch(ignore))?.stop();
      if (this.isPassing) await this.removeFolder(this.folder);
      await afterwards?.();
    });
    this.settled = stopping.catch(ignore);
    return stopping;
  }

  async kill(): Promise<void> {
    await (await this.running?.catch(ignore))?.kill();
  }

  private removeFolder(folder: string): Promise<void> {
    return rm(folder, { recursive: true, force: true, maxRetries: 3 });
  }

  /** The browser announces a link's download even when its request or window was refused, and a route has had it. */
  noteRefusal(refused: string): void {
    this.refusals = [...this.refusals, refused].slice(-REMEMBERED_REFUSALS);
  }

  private async watchDownloads(engine: Engine): Promise<void> {
    const { browser } = engine;
    const begun = new Map<string, { url: string; fileName: string; content?: SavedFile }>();
    browser.on('Target.attachedToTarget', ({ targetInfo: { openerId, targetId } }) => {
      if (openerId) this.noteRefusal(targetId);
    });
    browser.on('Browser.downloadWillBegin', ({ guid, url, frameId, suggestedFilename: fileName }) => {
      // Made for refused downloads too, because destroying it is what cancels them in the browser.
      const content = new SavedFile(engine, guid);
      content.once('close', this.hold());
      const take = this.awaitedFiles.get(frameId);
      // Once taken, the frame is no longer awaited, and `fetchOnce` will not note it as refused.
      this.awaitedFiles.delete(frameId);
      if (take) return take(content);
      const isOutside = this.partition !== undefined;
      const place = this.refusals.findIndex((refused) => refused === url || refused === frameId);
      // A "data:" address is the content itself, and addresses are logged.
      const address = url.replace(/^(data:[^,]*).*/s, '$1');
      // A refusal is spent on one download. The application's own session reports the download
      // without its content.
      if (place < 0) begun.set(guid, { url: address, fileName, ...(isOutside && { content }) });
      else this.refusals.splice(place, 1);
      // What stays alive is an unrefused download of a partition with a listener, who then has to
      // read or destroy it.
      if (place >= 0 || !isOutside || !this.hears('download')) content.destroy();
    });
    browser.on('Browser.downloadProgress', ({ guid, totalBytes }) => {
      const download = begun.get(guid);
      // Later progress events find no entry, so each download is emitted once.
      begun.delete(guid);
      if (download) this.emit('download', { ...download, sizeBytes: totalBytes });
    });
    await saveDownloads(engine);
  }

  /** Storage commands are taken only from a page. */
  private withHiddenPage(work: (page: Link) => Promise<unknown>): Promise<unknown> {
    return this.use((engine) => engine.withHiddenPage(work));
  }

  /** Nothing lists the origins of a partition, so its folder goes, and its open pages end with it. */
  async clearData(): Promise<void> {
    if (this.partition !== undefined) {
      return this.stop(() => {
        // Else the next page to open would put the saved cookies back into the emptied partition.
        this.sessionCookies.forget();
        return this.removeFolder(this.folder);
      });
    }
    await this.cookies.clear();
    await this.withHiddenPage((page) =>
      page.send('Storage.clearDataForOrigin', { origin: APP_ORIGIN, storageTypes: 'all' }),
    );
  }

  async clearCache(): Promise<void> {
    // An unused lasting process is just waiting for its timer, so it can end now and its cache be
    // deleted as a folder.
    const isIdle = this.users === 0 && this.partition?.startsWith('persist:');
    if (!this.running || isIdle) return this.stop(() => this.removeFolder(cacheFolderOf(this.folder)));
    const { running } = this;
    await this.withHiddenPage((page) => page.send('Network.clearBrowserCache')).catch((error) => {
      // The process that failed is still the current one, so the error is real. Otherwise it was
      // stopped or replaced meanwhile, and the cache is cleared in whichever way now fits.
      if (this.running === running) throw error;
      return this.clearCache();
    });
  }

  fetch(url: string, options?: FetchOptions): Promise<Response> {
    const target = url.startsWith(`${APP_ORIGIN}/`) ? this.forwardTarget(url.slice(APP_ORIGIN.length)) : undefined;
    return sessionFetch((to, request) => this.fetchOnce(to, request), target ?? url, options);
  }

  private async fetchOnce(url: URL, options: FetchOptions): Promise<Response> {
    const engine = await this.engine();
    // Without a call of `fileFor` no frame is registered, and the `delete` below finds nothing. If
    // the frame is still awaited at the end, its download has not begun, and is refused when it
    // does.
    let frame = '';
    const fileFor = (frameId: string) => {
      frame = frameId;
      return new Promise<SavedFile>((resolve) => this.awaitedFiles.set(frameId, resolve));
    };
    try {
      return await fetchInBrowser(engine, this.world, url, options, fileFor);
    } finally {
      // One that was given up may still begin.
      if (this.awaitedFiles.delete(frame)) this.noteRefusal(frame);
    }
  }

  /** One of an application page. */
  async request(url: URL, options: BrowserRequest): Promise<Response> {
    return requestInBrowser(await this.engine(), this.world, url, options);
  }

  async allowMedia(origin: string, permissions: Partial<Record<MediaPermission, boolean>>): Promise<void> {
    this.media.set(origin, { ...this.media.get(origin), ...permissions });
    // Without a process the choice is just kept, and `start` applies it.
    if (this.running) await this.applyMedia((await this.running).browser, origin);
  }

  private async applyMedia(browser: Link, origin: string): Promise<void> {
    const commands = Object.entries(this.media.get(origin) ?? {}).map(([name, isAllowed]) =>
      browser.send('Browser.setPermission', {
        origin,
        permission: { name },
        setting: isAllowed ? 'granted' : 'denied',
      }),
    );
    await Promise.all(commands);
  }

  async shareScreen(to: Contents, source: CaptureSource, { withSound }: { withSound: boolean }): Promise<void> {
    this.screenGrant = { to, source, withSound };
  }

  setSpellCheckLanguages(languages: string[]): void {
    try {
      keepSpellCheckLanguages(this.folder, languages);
    } catch (error) {
      this.world.trouble(`The spell checker's languages were not kept: ${messageOf(error)}`);
    }
  }
}
