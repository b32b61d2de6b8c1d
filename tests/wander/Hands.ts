import type { Page } from 'playwright';
import { dragOver, fileOf } from '../support/attaching';
import type { RunningApp } from '../support/RunningApp';
import { type Deed, tell } from './Deed';
import { lookAround, lookAtWriting, openEyes, type Thing, type Writing } from './eyes';
import { noteKeys, noteSecrecy } from './notes';

/** The compiler wraps named inner functions in a helper of its own, which the pages must have. */
const COMPILERS_HELPER = 'globalThis.__name = (named) => named';
const MAKES = /^POST .*\/(room|conference)$/;
/** For a page to draw what a deed has done. */
const PATIENCE_MS = 1000;

export interface Written {
  text: string;
  /** The chat that the writer had in mind. Without one, another field. */
  chat?: string;
  isSent: boolean;
  at: number;
  /** How the field came to be the one that is written in. */
  after: string;
  /**
   * By a call that has ended, and its dialog with it: the rest goes on in the message. Or by a question or a call that was
   * asked for before, and has come only now.
   */
  isCutShort: boolean;
  /** Behind an Enter that still waits for its answer. When that fails, the words may be gone. */
  isAhead: boolean;
  /** What the fields hold a moment later. */
  found: Writing;
}

/** The second half of a double click, where the mouse is. Whatever has come to lie there meanwhile must not feel it. */
async function pressAgain(page: Page, afterMs: number): Promise<void> {
  await page.waitForTimeout(afterMs);
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
}

/** Somebody's hands at mouse and keyboard. They know what they have pressed, and whom they mean to write to. */
export class Hands {
  /** What was pressed, the newest last. */
  readonly presses: { name: string; at: number }[] = [];
  /** What the program has asked the server for since the laws last looked: "POST /api/v2/conference". */
  readonly requests: string[] = [];
  /** What the server has made for it since then: a group, a call. */
  readonly made: { deed: string; body: string; at: number }[] = [];
  private chosenChat?: string;
  private lastDeed = 'signing in';
  /** Whoever goes through the page by Tab doesn't write before the next press of the mouse. */
  private isAtKeys = false;
  /** The chat is on its way, and the caret may still be in the search. */
  private hasSearched = false;

  constructor(
    private readonly app: RunningApp,
    private readonly log: (what: string) => void,
  ) {}

  /** At the start of each program. */
  async begin(): Promise<void> {
    const { page } = this.app;
    for (const script of [COMPILERS_HELPER, openEyes, noteKeys]) {
      await page.context().addInitScript(script);
      for (const each of this.app.pages()) await each.evaluate<void>(script).catch(() => {});
    }
    await page.addInitScript(noteSecrecy);
    // A page that is just loading anew by itself runs it then.
    await page.evaluate(noteSecrecy).catch(() => {});
    page.on('request', (request) => this.requests.push(`${request.method()} ${new URL(request.url()).pathname}`));
    page.on('response', (response) => {
      const request = response.request();
      const deed = `${request.method()} ${new URL(request.url()).pathname}`;
      // The engine draws a new boundary for each form.
      const body = (request.postData() ?? '').replace(/-+WebKitFormBoundary\w+/g, '');
      if (response.ok() && MAKES.test(deed)) this.made.push({ deed, body, at: Date.now() });
    });
    page.on('filechooser', (chooser) =>
      chooser.setFiles(fileOf(this.app, 'Notes.txt', 'Ten past nine')).catch(() => {}),
    );
  }

  async do(deed: Deed): Promise<Written | undefined> {
    const { page } = this.app;
    if (deed.does === 'write') return this.write(deed);
    this.log(tell(deed));
    this.hasSearched = false;
    if (deed.does === 'search') await this.search(deed);
    if (deed.does === 'press') await this.press(deed);
    if (deed.does === 'key') await this.pressKey(deed);
    if (deed.does === 'wheel') await page.mouse.wheel(0, deed.by);
    if (deed.does === 'follow a notice') await this.followNotice();
    if (deed.does === 'drop a file') await this.dropFile();
    if (deed.does === 'resize') await this.resize(deed);
    if (deed.does === 'wait') await this.wait(deed);
    this.lastDeed = tell(deed);
  }

  private async press({ thing, window, isRight, secondAfterMs, restMs }: Deed & { does: 'press' }): Promise<void> {
    const page = this.app.pages().find((each) => each.url().includes(window)) ?? this.app.page;
    const target = await this.find(page, thing);
    if (!target) return this.log('  (which is not there)');
    this.presses.push({ name: thing.name, at: Date.now() });
    this.isAtKeys = false;
    await page.evaluate(() => notes.aims.splice(0)).catch(() => {});
    await page.mouse.click(target.x, target.y, { button: isRight ? 'right' : 'left' }).catch(() => {});
    if (secondAfterMs) await pressAgain(page, secondAfterMs).catch(() => {});
    const pressed = await page.evaluate(() => notes.hits.splice(0)).catch(() => []);
    const hits = secondAfterMs ? pressed.slice(0, 1) : pressed;
    for (const { kind, name } of hits) {
      if (name === thing.name) continue;
      this.log(`  (which hits the ${kind} "${name}")`);
      this.presses.push({ name, at: Date.now() });
    }
    const [aim] = await page.evaluate(() => notes.aims.splice(0)).catch(() => []);
    this.chosenChat = aim?.kind === 'chat' && !isRight ? aim.name : undefined;
    // Amid what stands there, the next words would tear those before.
    if (hits.at(-1)?.kind === 'field') await page.keyboard.press('Control+End').catch(() => {});
    await page.waitForTimeout(restMs).catch(() => {});
  }

  /** As people do who know the name: by keys, and without a look at what was found. */
  private async search({ chat, keyMs }: Deed & { does: 'search' }): Promise<void> {
    const { page } = this.app;
    this.chosenChat = undefined;
    this.isAtKeys = false;
    const box = page.locator('#header .js-search-field');
    const isInReach = await box.click({ timeout: PATIENCE_MS }).then(
      () => true,
      () => false,
    );
    if (!isInReach) return this.log('  (which is out of reach)');
    await page.keyboard.press('Control+a');
    await page.keyboard.type(chat, { delay: keyMs });
    for (const key of ['ArrowDown', 'Enter']) await page.keyboard.press(key, { delay: keyMs });
    this.presses.push({ name: chat, at: Date.now() });
    this.chosenChat = chat;
    this.hasSearched = true;
  }

  /** Where it is by now. A walk that is walked again may be there a little earlier. */
  private async find(page: Page, { kind, name, x, y }: Thing): Promise<Thing | undefined> {
    const distance = (thing: Thing) => Math.hypot(thing.x - x, thing.y - y);
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end; await page.waitForTimeout(50).catch(() => {})) {
      const things = await page.evaluate(lookAround).catch(() => []);
      const [nearest] = things
        .filter((thing) => thing.kind === kind && thing.name === name)
        .sort((one, other) => distance(one) - distance(other));
      if (nearest) return nearest;
    }
  }

  private async pressKey({ key, times, isHeld, restMs }: Deed & { does: 'key' }): Promise<void> {
    const { keyboard } = this.app.page;
    this.presses.push({ name: key, at: Date.now() });
    if (key === 'Tab') this.isAtKeys = true;
    for (let count = 0; count < times; count++) {
      await (isHeld ? keyboard.down(key) : keyboard.press(key));
      await this.app.page.waitForTimeout(30);
    }
    if (isHeld) await keyboard.up(key);
    const hits = await this.app.page.evaluate(() => notes.hits.splice(0)).catch(() => []);
    for (const { name } of hits) this.presses.push({ name, at: Date.now() });
    await this.app.page.waitForTimeout(restMs);
  }

  private async followNotice(): Promise<void> {
    this.chosenChat = undefined;
    this.isAtKeys = false;
    const body = await this.app.inHost(({ desktop }) => {
      const last = desktop.notices.at(-1);
      last?.emit('click');
      return last?.notice.body;
    });
    this.log(`  (which says "${body}")`);
    await this.app.page.waitForTimeout(PATIENCE_MS);
  }

  private async dropFile(): Promise<void> {
    const chat = this.app.page.locator('.dialog-chat');
    if (!(await chat.isVisible())) return this.log('  (and none is open)');
    // Whoever drops it there has seen which chat that is.
    this.chosenChat = undefined;
    const drop = dragOver(chat, fileOf(this.app, 'Plan.txt', 'Twenty past nine')).then((fall) => fall());
    // The page may load anew meanwhile.
    await drop.catch((error) => this.log(`  (it could not be: ${error})`));
  }

  private async resize({ width, height }: Deed & { does: 'resize' }): Promise<void> {
    await this.app.inHost(
      ({ container, TYPES }, size) => {
        const window = container.get(TYPES.ApplicationStateService).getMainWindow();
        // It begins maximised, and would stay so.
        window.unmaximize();
        window.setBounds(size);
      },
      { width, height },
    );
  }

  private async wait({ ms, isElsewhere }: Deed & { does: 'wait' }): Promise<void> {
    const turn = (way: 'close' | 'show') =>
      this.app.inHost(({ container, TYPES }, way) => {
        container.get(TYPES.ApplicationStateService).getMainWindow()[way]();
      }, way);
    if (isElsewhere) await turn('close');
    await this.app.page.waitForTimeout(ms);
    if (isElsewhere) await turn('show');
  }

  private async write({ text, delayMs, isSent }: Deed & { does: 'write' }): Promise<Written | undefined> {
    const { page } = this.app;
    const { place, hasCaret, chat: shownChat, isInCall } = await this.look();
    if (!place || this.isAtKeys) return undefined;
    const isAhead = this.hasSearched;
    this.hasSearched = false;
    const chat = place === 'composer' || isAhead ? (this.chosenChat ?? shownChat) : undefined;
    const after = `${this.lastDeed}${hasCaret ? '' : ', without the caret'}`;
    this.log(`writes "${text}" for ${chat ?? place}`);
    await page.keyboard.type(text, { delay: delayMs });
    let found = await this.look();
    let hasCallCome = false;
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end; found = await this.look()) {
      // It may have gone again by the last look.
      hasCallCome ||= found.isInCall && !found.place;
      if (found.texts.some((each) => each.includes(text))) break;
      await page.waitForTimeout(100);
    }
    const sends = isSent && place === 'composer' && found.texts[0]?.includes(text) === true;
    if (sends) {
      this.log('presses Enter');
      await page.keyboard.press('Enter');
      // It goes to the chats that were ticked, and the open one stays.
      if (found.isComment) this.chosenChat = undefined;
    }
    this.lastDeed = `writing "${text}"`;
    const isInMessage = place === 'composer' && hasCaret;
    const hasQuestionCome = place === 'composer' && !found.place;
    const isCutShort = hasCallCome || (!isInMessage && ((isInCall && !found.isInCall) || hasQuestionCome));
    return { text, chat, isSent: sends, after, isCutShort, isAhead, found, at: Date.now() };
  }

  /** The page may just be loading anew. */
  private look(): Promise<Writing> {
    const { page } = this.app;
    return page.evaluate(lookAtWriting).catch(async () => {
      this.log('  (the page loads anew)');
      await page.locator('.header-profile__link').waitFor();
      return page.evaluate(lookAtWriting);
    });
  }
}
