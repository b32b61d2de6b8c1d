import { type ChildProcess, spawn } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import type { Readable, Writable } from 'node:stream';
import type { Protocol } from 'devtools-protocol';
import { RuntimeStartError } from '../../api';
import { Emitter, nextEvent } from '../../common/Emitter';
import { type Deferred, deferred, ignore, messageOf, withinTime } from '../../common/promises';
import { utf8Environment } from '../desktop/utf8Environment';
import { DrawingPainter } from '../pages/DrawingPainter';
import { findChromium } from './findChromium.mjs';
import { PageStorageFiles } from './PageStorageFiles';
import { type Link, Pipe } from './Pipe';
import { awaitFreeProfile, cacheFolderOf, keepFiguresInMemory, keepNoHistory, writePreferences } from './profile';
import { quietSwitches, writeQuietExtension } from './quietDownloads';
import { stillPictures } from './stillPictures';

/** The first version with every command of the protocol that the runtime relies on. */
const OLDEST_VERSION = 142;
const START_LIMIT_MS = 60_000;
const STOP_LIMIT_MS = 10_000;
const STORAGE_LIMIT_MS = 10_000;
/** Linux's EDQUOT, for which Node.js has no name. */
const QUOTA_USED_UP = 122;
/** Sorts behind a page's own keys, and so the word stands at the end of what is written. */
const LAST_KEY = '\u00ff';

/**
 * The first would fetch a file in pieces, and write them out of order. Three would start a process of their own each: two
 * for the address bar that no window of ours has, and one that stays from the first sound on, of 17 MB. The last two would
 * keep a hidden messenger busy: with a record of the browser's use, and with a watch over each process for reports that
 * nobody gets. BackgroundResourceFetch passes over the compiled form that the browser has kept of each script: every start
 * parsed all of them anew, for 0.4 s of processor time.
 */
const UNWANTED_FEATURES = [
  'ParallelDownloading',
  'BackgroundResourceFetch',
  'Translate',
  'MediaRouter',
  'OptimizationHints',
  'NetworkTimeServiceQuerying',
  'BackForwardCache',
  'OverscrollHistoryNavigation',
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'AudioServiceOutOfProcess',
  'SegmentationPlatform',
  'EnableHangWatcher',
];

const SWITCHES = [
  '--remote-debugging-pipe',
  '--no-startup-window',
  // Without it a warning strip takes 56 pixels of every page.
  '--test-type',
  '--no-first-run',
  '--no-default-browser-check',
  '--noerrdialogs',
  '--disable-sync',
  '--disable-component-update',
  '--disable-background-networking',
  // Two calls to the browser's maker that no switch turns off. The browser never connects to this port.
  '--component-updater=url-source=http://127.0.0.1:1',
  '--gaia-url=http://127.0.0.1:1',
  '--disable-breakpad',
  '--disable-default-apps',
  '--disable-component-extensions-with-background-pages',
  '--disable-quic',
  '--disable-pinch',
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-blink-features=AutomationControlled',
  stillPictures,
  // A photo can claim to be a thousand times smaller than it is. One of 64 megapixels has room in so much.
  '--max-decoded-image-size-mb=256',
  '--autoplay-policy=no-user-gesture-required',
  // Its files are written as memory: where the disk or a quota refuses a page of them, the whole browser ends at once.
  '--disable-gpu-shader-disk-cache',
  // Without it a machine with no network finds no address for a call, not even to a server of its own.
  '--allow-loopback-in-peer-connection',
  // Page storage is written a second after a change. By itself the browser lets megabytes wait for many minutes.
  '--enable-aggressive-domstorage-flushing',
  // A hidden messenger must still keep its connection alive and ring on time.
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
];

const FEATURES_OFF = '--disable-features=';

/** The browser heeds only the last list of features. */
function joinFeatures(switches: string[]): string[] {
  const lists = switches.filter((name) => name.startsWith(FEATURES_OFF)).map((name) => name.slice(FEATURES_OFF.length));
  return [...switches.filter((name) => !name.startsWith(FEATURES_OFF)), FEATURES_OFF + lists.join()];
}

interface EngineOptions {
  switches: string[];
  program?: string;
  display?: string;
  keepsHistory?: boolean;
}

export interface Page {
  link: Link;
  targetId: string;
}

/** One browser process on one folder. It shows no page but those that were asked for, and ends with the host. */
export class Engine extends Emitter<{ lost: [] }> {
  readonly browser: Link;
  readonly drawings = new DrawingPainter(() => this.openHiddenPage());
  private readonly pipe: Pipe;
  private readonly exited: Promise<unknown>;
  private expected: Deferred<Page> | undefined;
  private turn: Promise<unknown> = Promise.resolve();
  private isStopping = false;
  private readonly writings = new Set<Promise<unknown>>();

  private constructor(
    readonly program: string,
    readonly folder: string,
    private readonly child: ChildProcess,
  ) {
    super();
    this.pipe = new Pipe(child.stdio[3] as Writable, child.stdio[4] as Readable);
    this.browser = this.pipe.browser;
    this.exited = new Promise((resolve) => child.once('exit', resolve).once('error', resolve));
    this.browser.on('Target.attachedToTarget', (event) => this.admit(event));
    this.browser.on('closed', () => {
      this.expected?.reject(new Error('closed'));
      if (!this.isStopping) this.emit('lost');
    });
  }

  static async start(folder: string, options: EngineOptions): Promise<Engine> {
    const { switches, program = findChromium(), display, keepsHistory } = options;
    if (!program)
      throw new RuntimeStartError('No Chromium was found: install it, or name it in the setting NERLO_CHROMIUM.');
    try {
      await awaitFreeProfile(folder);
      keepFiguresInMemory(folder);
      writePreferences(folder);
      writeQuietExtension(folder);
      if (!keepsHistory) keepNoHistory(folder);
    } catch (error) {
      const { code, errno } = error as NodeJS.ErrnoException;
      const isFull = code === 'ENOSPC' || errno === -QUOTA_USED_UP;
      const reason = isFull ? 'there is no room left' : messageOf(error);
      throw new RuntimeStartError(`The folder ${folder} cannot be written (${reason}).`);
    }
    const args = [
      ...SWITCHES,
      `--user-data-dir=${folder}`,
      `--disk-cache-dir=${cacheFolderOf(folder)}`,
      ...quietSwitches(folder),
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      ...joinFeatures([FEATURES_OFF + UNWANTED_FEATURES, ...switches]),
    ];
    // A group of its own, so that Ctrl+C reaches the host alone and the browser is closed in order.
    const detached = process.platform !== 'win32';
    // Not as a switch: the browser's screen capture opens a connection of its own.
    const env = { ...(await utf8Environment()), ...(display && { DISPLAY: display }) };
    const child = spawn(program, args, { stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'], detached, env });
    const engine = new Engine(program, folder, child);
    await engine.greet().catch(async (error) => {
      await engine.kill();
      throw error;
    });
    return engine;
  }

  get pid(): number | undefined {
    return this.child.pid;
  }

  private async greet(): Promise<void> {
    let complaint = '';
    const note = (chunk: Buffer) => {
      complaint = /^.*(FATAL|error while loading|sandbox|connect to Wayland).*$/m.exec(String(chunk))?.[0] ?? complaint;
    };
    this.child.stderr?.on('data', note);
    const answer = withinTime(this.browser.send('Browser.getVersion'), START_LIMIT_MS, 'no answer');
    const { product } = await answer.catch(() => {
      throw new RuntimeStartError(`Chromium (${this.program}) did not start${complaint ? `: ${complaint}` : '.'}`);
    });
    this.child.stderr?.off('data', note).resume();
    const version = Number(/\/(\d+)/.exec(product)?.[1] ?? 0);
    if (version < OLDEST_VERSION) {
      throw new RuntimeStartError(`Chromium ${version} is too old: version ${OLDEST_VERSION} or later is needed.`);
    }
    await this.browser.send('Target.setAutoAttach', {
      autoAttach: true,
      flatten: true,
      waitForDebuggerOnStart: true,
      filter: [{ type: 'page' }],
    });
  }

  private admit({ sessionId, targetInfo, waitingForDebugger }: Protocol.Target.AttachedToTargetEvent): void {
    const { targetId, openerId } = targetInfo;
    if (!waitingForDebugger) return;
    const link = this.link(sessionId);
    if (this.expected && !openerId) {
      this.expected.resolve({ link, targetId });
      this.expected = undefined;
    } else {
      this.browser.tell('Target.closeTarget', { targetId });
    }
    link.tell('Runtime.runIfWaitingForDebugger');
  }

  /** One at a time: a page that the browser opens for a request does not say which request it was. */
  openPage(request: () => Promise<unknown>): Promise<Page> {
    const opening = this.turn.then(async () => {
      const page = deferred<Page>();
      this.expected = page;
      try {
        const opened = request().then(() => page.promise);
        return await withinTime(opened, START_LIMIT_MS, 'Chromium did not open a window');
      } finally {
        this.expected = undefined;
      }
    });
    this.turn = opening.catch(ignore);
    return opening;
  }

  async attach(targetId: string): Promise<Link> {
    const { sessionId } = await this.browser.send('Target.attachToTarget', { targetId, flatten: true });
    return this.link(sessionId);
  }

  link(sessionId: string): Link {
    return this.pipe.link(sessionId);
  }

  /** The browser makes a hidden page only while it has another. */
  async openHiddenPage(): Promise<{ page: Link; targetId: string; close(): void }> {
    const options = { url: 'about:blank', hidden: true, background: true };
    const { targetId } = await this.browser.send('Target.createTarget', options);
    const close = () => this.browser.tell('Target.closeTarget', { targetId });
    return { page: await this.attach(targetId), targetId, close };
  }

  async withHiddenPage<Result>(work: (page: Link) => Promise<Result>): Promise<Result> {
    const { page, close } = await this.openHiddenPage();
    try {
      return await work(page);
    } finally {
      close();
    }
  }

  /**
   * Page storage has a process of its own, which ends with the browser and then drops what it has not written. It
   * writes a page's last changes once that page is gone, all at once: one more, of which nothing stays, tells when.
   * A page takes with it what it has not handed over yet, so it may go only when storage has told it of that change.
   * The end of the browser waits for the rest.
   */
  async settleStorage(page: Link, securityOrigin: string, databases: Promise<unknown>): Promise<void> {
    const files = new PageStorageFiles(this.folder);
    const word = randomBytes(12).toString('hex');
    const item = { storageId: { securityOrigin, isLocalStorage: true }, key: LAST_KEY + word + word };
    const handedOver = deferred();
    page.on('DOMStorage.domStorageItemRemoved', ({ key }) => key === item.key && handedOver.resolve());
    page.once('closed', () => handedOver.resolve());
    const answers = Promise.all([
      page.send('DOMStorage.enable'),
      page.send('DOMStorage.setDOMStorageItem', { ...item, value: '' }),
      page.send('DOMStorage.removeDOMStorageItem', item),
      handedOver.promise,
      databases,
    ]);
    const told = Promise.race([answers, nextEvent(page, 'Inspector.targetCrashed')]);
    const telling = withinTime(told, STORAGE_LIMIT_MS, 'busy');
    const writing = telling.then(() => files.awaitWord(word)).catch(ignore);
    this.writings.add(writing);
    void writing.then(() => this.writings.delete(writing));
    await telling.catch(ignore);
  }

  /** Closing in order is what saves cookies and page storage. */
  async stop(): Promise<void> {
    this.isStopping = true;
    await Promise.race([Promise.all(this.writings), this.exited]);
    this.browser.tell('Browser.close');
    await withinTime(this.exited, STOP_LIMIT_MS, 'still running').catch(ignore);
    await this.kill();
  }

  /** What is not yet written is lost. */
  async kill(): Promise<void> {
    this.isStopping = true;
    try {
      if (this.pid) process.kill(-this.pid, 'SIGKILL');
    } catch {
      this.child.kill('SIGKILL');
    }
    await this.exited;
    for (const stream of this.child.stdio) stream?.destroy();
  }
}
