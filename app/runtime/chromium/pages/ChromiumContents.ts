/*
 * Drives one browser page over its debugging link and turns the protocol's events into the events
 * and navigation state of the common contents. A load by the host settles the page's databases,
 * lets the page hear that it is left, navigates, and then waits until a document with a new loader
 * has arrived and finished. Frame events keep `document`, `lastLoader` and `hasParsed` up to date,
 * and the loading, failure and history steps decide by these. Pages of the default session are the
 * application's own and are treated more gently than those of a partition, whose process is ended
 * when they hang. `destroy` runs the same leaving steps before it closes the target.
 */
import { Readable } from 'node:stream';
import type { Protocol } from 'devtools-protocol';
import type { Contents, DebugSession, EditCommand, PageContextMenu, Session } from '../../api';
import { APP_ORIGIN } from '../../common/BaseApplication';
import { BaseContents, type TabKey } from '../../common/BaseContents';
import type { BaseSession } from '../../common/BaseSession';
import { deferred, ignore, withinTime } from '../../common/promises';
import type { Engine, Page } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { CertificateRefusals } from '../network/certificates';
import type { BridgeTransport } from './BridgeTransport';
import { guardDrawings } from './guardDrawings';
import { createCodec } from './inPage/codec';
import { settleDatabases } from './inPage/settleDatabases';
import { isApplicationUrl, NavigationGuard } from './NavigationGuard';
import { PageAgent } from './PageAgent';
import { sourceOf } from './sourceOf';
import { DevTools, PageDebugSession } from './tools';

const BUSY_PAGE_LIMIT_MS = 1000;
/**
 * Applies to pages of a partition; after it their process is ended.
 */
const HUNG_PAGE_LIMIT_MS = 3000;
/**
 * The pause between two orders to close the target, not a limit after which it gives up.
 */
const CLOSING_LIMIT_MS = 1000;
const STORAGE_LIMIT_MS = 10_000;
const BLANK_URL = /^(about|data):/;
const KEY_NUMBERS = { F10: 121, Tab: 9 };
const SHIFT = 8;
const codec = createCodec();

interface ContentsOptions {
  bridge: string | undefined;
  session: Session & BaseSession & { noteRefusal(url: string): void };
  guardsClose: boolean;
  openToolsPage(): Promise<Page>;
}

export class ChromiumContents extends BaseContents implements Contents {
  readonly link: Link;
  readonly agent: PageAgent;
  readonly devTools: DevTools;
  readonly refusals: CertificateRefusals;
  /**
   * Set from outside; until then `send` drops its messages.
   */
  transport: BridgeTransport | undefined;
  private readonly guard: NavigationGuard;
  private readonly isInDefaultSession: boolean;
  /** Until the host's first load, the window holds the blank page that it was opened with. */
  private document: 'blank' | 'page' | 'error' = 'blank';
  /**
   * Tells a load that ended from one that was cut off: it is false from a document's arrival until
   * its `DOMContentLoaded`.
   */
  private hasParsed = false;
  /**
   * Counts up with each start, so that work begun for an older load cannot end a newer one.
   */
  private loadStarts = 0;
  /** What the host has asked for, until a document is there. */
  private wish: { url: string } | undefined;
  /** Since its process has ended, the page has not come back. */
  private isDead = false;
  /**
   * True while `endProcess` brings the crash about itself, which is then not reported as
   * `crashed`.
   */
  private isEnding = false;
  /**
   * The loader of the latest top document; `load` tells the new document from the old one by it.
   */
  private lastLoader: string | undefined;
  /**
   * The same failure can be reported by `load` and by the frame's arrival; `fail` lets the second
   * one pass.
   */
  private lastFailedLoader: string | undefined;

  constructor(
    readonly engine: Engine,
    readonly page: Page,
    { bridge, session, guardsClose, openToolsPage }: ContentsOptions,
  ) {
    super(bridge, session, process.platform);
    this.link = page.link;
    this.isInDefaultSession = session.partition === undefined;
    this.agent = new PageAgent(page.link, guardsClose);
    this.devTools = new DevTools(engine, page.targetId, openToolsPage);
    this.refusals = new CertificateRefusals(page.link);
    this.guard = new NavigationGuard(page, {
      certificateVerdict: (url) => this.refusals.takeVerdict(url, 0),
      allows: (url, kind) => this.allows(url, kind),
      keepsToApplication: this.isInDefaultSession
        ? { download: (download) => session.emit('download', download), refused: (url) => session.noteRefusal(url) }
        : undefined,
    });
    // True for application pages that come from the folder; `forwardTarget` wants the path, so the
    // origin is cut off.
    guardDrawings(page.link, engine.drawings, (url) => {
      return isApplicationUrl(url) && !session.forwardTarget(url.slice(APP_ORIGIN.length));
    });
    this.followNavigation();
    this.followAgent(guardsClose);
    this.agent.on('madeFile', (url, fileName, base64) => {
      const bytes = Buffer.from(base64, 'base64');
      session.emit('download', { url, fileName, sizeBytes: bytes.length, content: Readable.from([bytes]) });
    });
    this.link.on('Inspector.targetCrashed', () => {
      this.isDead = true;
      if (!this.isEnding) this.emit('crashed');
    });
    // Also covers a page that closes without the host's order; `destroy` does nothing the second
    // time.
    this.link.once('closed', () => this.destroy());
  }

  /**
   * The constructor has already attached its listeners, so events that these calls switch on find
   * them in place.
   */
  install(): Promise<unknown> {
    return Promise.all([
      this.link.send('Page.enable', {}),
      this.link.send('Runtime.enable'),
      this.link.send('Inspector.enable'),
      this.guard.install(),
      this.agent.install(this.isInDefaultSession),
    ]);
  }

  private followNavigation(): void {
    const { link, targetId } = this.page;
    link.on('Page.frameStartedLoading', ({ frameId }) => {
      // The top frame's id equals the target's id; other frames do not count as loading. The blank
      // page is left out too, so `load` reports its own start.
      if (frameId === targetId && this.document !== 'blank') this.startLoading();
    });
    link.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId !== targetId || this.guard.hostLoads > 0 || this.document === 'blank') return;
      // Stopped before the document was parsed: the connection broke off, and what has arrived so
      // far stays, hence `isPartial`.
      if (this.document === 'page' && !this.hasParsed) {
        this.fail(this.navigation.url, 'net::ERR_CONNECTION_CLOSED', this.lastLoader, true);
      }
      // If this is 3 and another load starts while the history is read, the count is 4 and the
      // page stays marked as loading.
      const starts = this.loadStarts;
      void this.readHistory()
        .catch(ignore)
        .then(() => starts === this.loadStarts && this.setLoading(false));
    });
    link.on('Page.frameNavigated', ({ frame }) => this.arriveAt(frame));
    link.on('Page.navigatedWithinDocument', ({ frameId, url }) => this.moveTo(url, true, frameId === targetId));
    link.on('Page.domContentEventFired', () => {
      this.hasParsed = true;
      if (this.document === 'page') this.emit('parsed');
    });
    link.on('Page.loadEventFired', () => this.document === 'page' && this.emit('loaded'));
    link.on('Page.windowOpen', ({ url }) => this.allows(url, 'newWindow'));
  }

  private startLoading(): void {
    this.loadStarts++;
    this.setLoading(true);
  }

  private followAgent(guardsClose: boolean): void {
    const { agent } = this;
    // Each `ready` gets the full set of orders; later changes follow through `shortcutsChanged`
    // and `setContextMenu`.
    agent.on('ready', () => void agent.order({ chords: this.chords, contextMenu: this.contextMenu }, guardsClose));
    agent.on('frameReady', () => agent.orderFrames({ chords: this.chords }));
    agent.on('painted', () => this.document === 'page' && this.emit('painted'));
    agent.on('title', (title) => this.document === 'page' && this.setTitle(title));
    agent.on('newWindow', (url) => this.allows(url, 'newWindow'));
    agent.on('foreignNavigation', (url) => this.allows(url, 'navigate'));
    agent.on('shortcut', (chord, isRepeat) => this.pressShortcut(chord, { isRepeat }));
    agent.on('tabbedOut', (key) => this.emit('tabbedOut', key));
    agent.on('inspect', () => this.devTools.open());
    agent.on('edit', (command) => this.edit(command));
    agent.on('requestFailed', async (url, sentTime, id) => {
      // Without a verdict the answer is no, so the request with this id is answered either way.
      await agent.order({ resend: { id, isAllowed: (await this.refusals.takeVerdict(url, sentTime)) ?? false } });
    });
    this.on('shortcutsChanged', () => {
      void agent.order({ chords: this.chords });
      agent.orderFrames({ chords: this.chords });
    });
  }

  private arriveAt({ parentId, url, urlFragment = '', unreachableUrl, loaderId }: Protocol.Page.Frame): void {
    if (!parentId) {
      // The page the window was opened with is not the host's document: it neither fulfils the
      // wish nor raises events.
      if (this.document === 'blank' && BLANK_URL.test(url)) return;
      this.lastLoader = loaderId;
      this.wish = undefined;
      this.isDead = false;
      this.hasParsed = false;
      this.document = unreachableUrl ? 'error' : 'page';
      // During a host load, `load` reports the error itself from the answer to its navigation.
      if (unreachableUrl && this.guard.hostLoads === 0) this.fail(unreachableUrl, this.guard.lastError, loaderId);
    }
    // For an error page the address that could not be reached is shown, not that of the error
    // page.
    this.moveTo(unreachableUrl ?? url + urlFragment, false, !parentId);
  }

  private moveTo(url: string, isInPage: boolean, isTopFrame: boolean): void {
    const announce = () => this.emit('navigated', { url, isInPage, isTopFrame });
    // Frames inside the page do not change the navigation state, so nothing needs to be read
    // first.
    if (!isTopFrame) return void announce();
    this.navigation = { ...this.navigation, url };
    // Listeners find `canGoBack` already up to date; a failed reading does not hold the event
    // back.
    this.readHistory().catch(ignore).then(announce);
  }

  /** Fails in the moment in which the page changes its process, and is therefore done again when the load ends. */
  private async readHistory(): Promise<void> {
    const { currentIndex, entries } = await this.link.send('Page.getNavigationHistory');
    // With a blank page at 0 and the first real page at 1, `first` is 1 and `canGoBack` is false,
    // so nobody gets back to the blank page.
    const first = BLANK_URL.test(entries[0]?.url ?? '') ? 1 : 0;
    const canGoForward = currentIndex < entries.length - 1;
    this.navigation = { ...this.navigation, canGoBack: currentIndex > first, canGoForward };
    // Drops the blank entry, but only while the current page is the sole other one; later it would
    // take real entries along.
    if (first && currentIndex === 1 && !canGoForward) await this.link.send('Page.resetNavigationHistory');
  }

  private fail(url: string, code: string, loaderId: string | undefined, isPartial = false): void {
    // Without a loader id a failure cannot be recognised as a repeat and is reported.
    if (loaderId && loaderId === this.lastFailedLoader) return;
    this.lastFailedLoader = loaderId;
    // `net::ERR_CONNECTION_CLOSED` becomes "connection closed".
    const description = code.replace('net::ERR_', '').replaceAll('_', ' ').toLowerCase();
    this.emit('failed', { url, code, description, isPartial });
  }

  /** A page that is left takes along what its databases have not written yet. One that hangs is not waited for. */
  private async settle(): Promise<void> {
    if (!this.isInDefaultSession || this.document !== 'page' || this.isDead) return;
    const settled = this.call(settleDatabases);
    // Nobody waits for this promise if the page turns out to be busy, and its rejection would then
    // be unhandled.
    settled.catch(ignore);
    // An empty call shows whether the page answers at all. Only if it does within 1 s do the
    // databases get up to 10 s.
    await withinTime(
      this.call(() => {}),
      BUSY_PAGE_LIMIT_MS,
      'busy',
    )
      .then(() => withinTime(settled, STORAGE_LIMIT_MS, 'busy'))
      .catch(ignore);
  }

  /** Lets the page's own `beforeunload` listeners run. A page that hangs is left all the same. */
  private async announceLeaving(): Promise<void> {
    const hearing = this.agent.order({ isLeaving: true });
    if (this.isInDefaultSession) await withinTime(hearing, BUSY_PAGE_LIMIT_MS, 'busy').catch(ignore);
    else await withinTime(hearing, HUNG_PAGE_LIMIT_MS, 'hangs').catch(() => this.endProcess());
  }

  /** Else the next document would wait for it, and a closed page would keep the processor busy. */
  private async endProcess(): Promise<void> {
    const end = deferred();
    this.emit('hung');
    // Must be set before the crash, since the constructor's listener reads it when the event
    // arrives.
    this.isEnding = true;
    // Listens before the order goes out, and waits at most 1 s, so a missing event does not block
    // the next load.
    this.link.once('Inspector.targetCrashed', () => end.resolve());
    this.link.tell('Page.crash');
    await withinTime(end.promise, BUSY_PAGE_LIMIT_MS, 'busy').catch(ignore);
    this.isEnding = false;
  }

  /**
   * Resolves when the new document has loaded or its loading has stopped; rejects when the page is
   * closed, crashes or cannot be reached.
   */
  async load(url: string): Promise<void> {
    if (this.isDestroyed) throw new Error('closed');
    if (this.isInDefaultSession ? !isApplicationUrl(url) : !/^https?:/i.test(url)) {
      throw new Error('The default session shows only application pages, and a partition only web pages');
    }
    // A new object each time: its identity tells this load from a later one, even for the same
    // address.
    const wish = { url };
    this.wish = wish;
    const end = deferred();
    const offs = [this.once('destroyed', () => end.reject(new Error('closed')))];
    offs.push(this.once('crashed', () => end.reject(new Error('crashed'))));
    try {
      await this.settle();
      await this.announceLeaving();
      // The end of the old document's load may still be on its way.
      const oldLoader = this.lastLoader;
      // An end counts only once another loader has arrived; a late `loaded` of the old document
      // finds `lastLoader` unchanged.
      const finish = () => this.lastLoader !== oldLoader && end.resolve();
      offs.push(
        this.on('loaded', finish),
        this.on('loading', (isLoading) => isLoading || finish()),
      );
      this.startLoading();
      const { errorText, loaderId } = await this.guard.navigate(url);
      if (errorText) {
        // An aborted load is no failure to report, and its wish is dropped unless a later load has
        // set its own. After other errors the wish stays, so that `reload` tries again.
        if (errorText !== 'net::ERR_ABORTED') this.fail(url, errorText, loaderId);
        else if (this.wish === wish) this.wish = undefined;
        this.setLoading(false);
        throw new Error(errorText);
      }
      // The browser names a loader only when a new document is loaded.
      if (loaderId) return await end.promise;
      // A move inside the page: it was not left after all.
      this.wish = undefined;
      this.setLoading(false);
      // Takes back what `announceLeaving` has told the page.
      await this.agent.order({ isLeaving: false });
    } finally {
      // Runs on every way out, as the contents outlive the load and listeners would pile up.
      for (const off of offs) off();
    }
  }

  reload(): void {
    // A server that has never answered has left nothing that the browser could load again.
    if (this.wish) this.load(this.wish.url).catch(ignore);
    else void this.reloadDocument();
  }

  private async reloadDocument(): Promise<void> {
    await this.settle();
    await this.announceLeaving();
    this.link.tell('Page.reload', {});
  }

  stop(): void {
    this.link.tell('Page.stopLoading');
  }

  back(): void {
    this.step(-1).catch(ignore);
  }

  forward(): void {
    this.step(1).catch(ignore);
  }

  private async step(offset: number): Promise<void> {
    const { currentIndex, entries } = await this.link.send('Page.getNavigationHistory');
    const entry = entries[currentIndex + offset];
    // At index 1 behind a blank page, a step back finds the blank entry and does nothing; beyond
    // either end there is no entry. Only after this check is the page told that it is left.
    if (!entry || BLANK_URL.test(entry.url)) return;
    await this.announceLeaving();
    await this.link.send('Page.navigateToHistoryEntry', { entryId: entry.id });
  }

  setUserAgent(userAgent: string): void {
    this.link.tell('Emulation.setUserAgentOverride', { userAgent });
  }

  edit(command: EditCommand): void {
    // Carries no key, only the editing command that the browser is to run.
    this.link.tell('Input.dispatchKeyEvent', { type: 'keyDown', commands: [command] });
  }

  pressKey(chord: 'F10' | TabKey): void {
    const key = chord === 'F10' ? chord : 'Tab';
    const modifiers = chord === 'Shift+Tab' ? SHIFT : 0;
    const stroke = { key, code: key, modifiers, windowsVirtualKeyCode: KEY_NUMBERS[key] };
    this.link.tell('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...stroke });
    this.link.tell('Input.dispatchKeyEvent', { type: 'keyUp', ...stroke });
  }

  enterBy(key: TabKey): void {
    // Gives the key only to a page that has not put the focus somewhere itself; if the call fails,
    // nothing is pressed.
    this.call(() => document.activeElement === document.body).then((isFree) => isFree && this.pressKey(key), ignore);
  }

  override setContextMenu(contextMenu: PageContextMenu): void {
    super.setContextMenu(contextMenu);
    void this.agent.order({ contextMenu });
  }

  paintDrawing(drawing: Buffer, wantedSide?: number): Promise<string | undefined> {
    return this.engine.drawings.paint(drawing, wantedSide);
  }

  /**
   * Runs a function inside the page. Only its source travels, so it must not use variables from
   * its surroundings; arguments and result must be such as the codec can encode.
   */
  async call<Args extends unknown[], Result>(fn: (...args: Args) => Result, ...args: Args): Promise<Awaited<Result>> {
    // The encoded arguments are text, and `JSON.stringify` makes a string literal of it that the
    // page's own codec decodes.
    const run = `${sourceOf(fn as never)}(...codec.decode(${JSON.stringify(codec.encode(args))}))`;
    const { result, exceptionDetails } = await this.link.send('Runtime.evaluate', {
      expression: `(async (codec) => codec.encode(await ${run}))(${sourceOf(createCodec)}())`,
      awaitPromise: true,
    });
    // An error thrown in the page arrives as a description, not as the original object.
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return codec.decode(result.value) as Awaited<Result>;
  }

  send(channel: string, ...args: unknown[]): void {
    this.transport?.post(['message', channel, args]);
  }

  async debug(): Promise<DebugSession> {
    return new PageDebugSession(this.engine, await this.engine.attach(this.page.targetId));
  }

  override destroy(): void {
    if (this.isDestroyed) return;
    super.destroy();
    this.devTools.close();
    // Started before the page hears that it is left, while its script can still run.
    const databases = this.isInDefaultSession ? this.call(settleDatabases).catch(ignore) : Promise.resolve();
    // `new URL` throws on an empty address, which is what a page that was never loaded may have.
    const { origin } = new URL(this.navigation.url || 'about:blank');
    const settled = this.engine.settleStorage(this.link, origin, databases);
    void this.announceLeaving()
      .then(() => (this.isDead ? undefined : settled))
      .then(() => this.closePage());
  }

  /** The browser forgets the order when it comes while the page changes its process. The window would stay for ever. */
  private closePage(): void {
    this.engine.browser.tell('Target.closeTarget', { targetId: this.page.targetId });
    // Asks again each second until the link is closed; `unref` keeps the timer from holding the
    // process open.
    setTimeout(() => this.link.isClosed || this.closePage(), CLOSING_LIMIT_MS).unref();
  }
}
