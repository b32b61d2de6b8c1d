/*
 * Lets two people write to each other through two running apps while line, server, sessions and
 * the apps themselves fail by dice, and then counts what was lost, doubled or miscounted. Each
 * `Writer` notes in `sent` what its composer has taken, and does `Errands` in other chats in
 * between; both live under one `Weather`. Once the writing is done and the weather clear,
 * `measure` holds `sent` against the server's history and has "Redo" pressed until nothing is
 * missing or the patience ends. The counts are taken after that, so a message that came late but
 * came is not lost.
 */
import { randomBytes } from 'node:crypto';
import type { Figure } from '../../app/shared/Figure';
import type { Account, LocalServer } from '../../local-server';
import { Dice } from '../../local-server/large-account/Dice';
import { decipher } from '../../local-server/messages/cipher';
import { selectMessages } from '../../local-server/messages/Message';
import { attach, attachmentRows, fileOf } from '../support/attaching';
import { changePassword } from '../support/changePassword';
import { chatRow, openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';
import { messageField, send } from '../support/writing';
import { Errands } from './Errands';

/** BAD_DAY_TEXTS makes a shorter day. */
const TEXTS_EACH = Number(process.env.BAD_DAY_TEXTS ?? 500);
const FILES_EACH = 10;
const TEXTS_BETWEEN_ERRANDS = 5;
const CHATS_FOR_ERRANDS = 10;
const TEXTS_BETWEEN_MISHAPS = 15;
const LONGEST_OUTAGE_MS = 8000;
const TEXTS_IN_A_HURRY = 5;
const PATIENCE_MS = 120_000;
/** Page storage is written after a second: without a line, a kill may cost what was sent since. */
const LOST_BY_KILL_MS = 1500;
const FIRST_TEXT = 'Good morning';

const pause = (ms: number) => new Promise((later) => setTimeout(later, ms));

/**
 * Asks at once and then 100 ms after each answer. When the patience ends it gives false and does
 * not throw, so a caller that cannot go on must look at the result. An error from `isSo` ends the
 * waiting. The clock is looked at only between two questions, so a slow one may outlast the
 * patience.
 */
async function until(isSo: () => boolean | Promise<boolean>, patienceMs = PATIENCE_MS): Promise<boolean> {
  for (const end = performance.now() + patienceMs; performance.now() < end; await pause(100)) {
    if (await isSo()) return true;
  }
  return false;
}

/** Server and line, which fail for everybody at once. */
class Weather {
  /**
   * Shared by both writers. While an outage lasts, a further strike does nothing; otherwise the
   * end of the first would restore the line in the middle of the second.
   */
  private isBad = false;

  constructor(
    private readonly server: LocalServer,
    private readonly dice: Dice,
  ) {}

  /** Goes by after a moment: nobody waits for it. */
  async strike(): Promise<void> {
    if (this.isBad) return;
    this.isBad = true;
    const { server, dice } = this;
    const lastsMs = dice.below(LONGEST_OUTAGE_MS);
    if (dice.oneIn(2)) {
      server.knobs.cutLine();
      await pause(lastsMs);
      server.knobs.restoreLine();
    } else {
      await server.stop();
      await pause(lastsMs);
      await server.start();
    }
    this.isBad = false;
  }

  clear(): Promise<boolean> {
    return until(() => !this.isBad);
  }
}

/** Somebody who goes on writing, whatever happens to the line, the server and the own program. */
class Writer {
  /** The composer has taken these, at these times: they must arrive. A file lies on disk at once. */
  readonly sent = new Map<string, number>();
  /**
   * Draws from the same dice and drives the same app as the writer, so the two take turns and
   * never work at once.
   */
  readonly errands: Errands;

  /**
   * `own` is replaced when the password changes, and signing in needs the new one. The errands
   * keep the first account, of which they use only id and login.
   */
  constructor(
    readonly app: RunningApp,
    private own: Account,
    private readonly other: Account,
    private readonly dice: Dice,
    private readonly weather: Weather,
    private readonly server: LocalServer,
  ) {
    // The first two accounts are the writers themselves.
    const chats = server.accounts.slice(2, 2 + CHATS_FOR_ERRANDS);
    this.errands = new Errands(app, own, other, chats, server, dice);
  }

  async writeAll(): Promise<void> {
    // 500 texts and 10 files give 50, so a file follows the texts 49, 99 and so on. With fewer
    // texts than files the division gives 0, which is raised to 1: a file then follows each text.
    const fileEvery = Math.max(1, Math.floor(TEXTS_EACH / FILES_EACH));
    for (let index = 0; index < TEXTS_EACH; index++) {
      // The full stop closes the number. `shownTwice` looks for parts of rows, and would otherwise
      // find "x 1" in "x 11" too.
      await this.insist(`${this.own.login} ${index}`, (text) => this.write(`${text}.`));
      if (index % fileEvery === fileEvery - 1) {
        await this.insist(`${this.own.login}-${index}`, (name) => this.sendFile(`${name}.bin`));
      }
      if (this.dice.oneIn(TEXTS_BETWEEN_ERRANDS)) await this.errands.run((name, work) => this.insist(name, work));
      // Awaited like the steps before, so this writer's kills and reloads fall between two pieces
      // of work. Only an outage goes on over the next texts, and it meets the other writer
      // wherever that one is.
      if (this.dice.oneIn(TEXTS_BETWEEN_MISHAPS)) await this.suffer();
    }
  }

  /** Whatever was being sent when the page went away may have left or not. It is sent again under a name of its own. */
  private async insist(name: string, work: (name: string) => Promise<void>): Promise<void> {
    // "x 7" is tried next as "x 7 again 2". The error of the twentieth attempt goes to the caller
    // and ends the whole day.
    for (let attempt = 1; ; attempt++) {
      try {
        await this.closeNotice();
        // Each attempt begins from the same place, because the last one may have stopped in
        // another chat or behind a sign-in.
        await this.enterChat();
        await work(attempt === 1 ? name : `${name} again ${attempt}`);
        return;
      } catch (error) {
        if (attempt === 20) throw error;
      }
    }
  }

  /** That something has failed, which lies over all else until it is read. */
  private async closeNotice(): Promise<void> {
    const close = this.app.page.locator('[role$="dialog"]').getByRole('button', { name: 'Close', exact: true });
    if (await close.first().isVisible()) await close.first().click();
  }

  async enterChat(): Promise<void> {
    const row = chatRow(this.app, this.other.name).and(this.app.page.locator('[aria-current]'));
    // A chat that is already the current one is not opened again.
    if ((await row.count()) === 0) await openChat(this.app, this.other.name);
    await messageField(this.app).waitFor();
    // Behind an outage the chat may open at the first of many unread messages.
    await this.isAtNewest();
  }

  private async write(text: string): Promise<void> {
    await send(this.app, text);
    // Thrown before the text is noted, so it is not expected, and `insist` tries again under
    // another name.
    if (await messageField(this.app).textContent()) throw new Error('The composer did not take the text.');
    // Stands before the wait for the row: the composer has let go of the text, so it must arrive
    // even if the row never shows. If the wait fails, the repeat is expected as well as this one.
    this.sent.set(text, performance.now());
    await messageRow(this.app, text).first().waitFor();
  }

  private async sendFile(name: string): Promise<void> {
    await attach(this.app, fileOf(this.app, name, randomBytes(200_000)));
    await send(this.app, '');
    await attachmentRows(this.app).first().waitFor({ state: 'detached' });
    // Time 0 keeps the file out of the indulgence in `crash`, which concerns only what was sent in
    // the last 1.5 seconds before a kill.
    this.sent.set(name, 0);
  }

  private async suffer(): Promise<void> {
    const { app, dice, server, weather } = this;
    // An outage stands twice among seven, so an even draw brings it in two of seven cases. `void`
    // lets it go on while the writing continues; the others are waited for.
    const mishaps = {
      'an outage': () => void weather.strike(),
      'another outage': () => void weather.strike(),
      'dead tokens': () => server.knobs.expireTokens(),
      'a reload': () => app.page.reload(),
      'a kill': () => this.crash(),
      'a quit in a hurry': () => this.quitInBurst(),
      'a lost session': () => this.loseSession(),
    };
    const [name, suffer] = dice.pick(Object.entries(mishaps));
    // Capitals set the mishaps apart from the errands in the same list.
    this.errands.deeds.push(name.toUpperCase());
    await suffer();
  }

  private async crash(): Promise<void> {
    // Taken before the kill, which needs time itself. With a kill at 60,000 ms the limit is
    // 58,500: a text of 59,000 that the server does not have is struck from `sent`, while one of
    // 58,000 is still expected.
    const keptUntil = performance.now() - LOST_BY_KILL_MS;
    await this.app.kill();
    const own = selectMessages(this.server.state, 'WHERE authorId = ?', this.own.id);
    const arrived = new Set(own.map(({ content }) => decipher(String(content.message ?? ''))));
    // A Map may lose the entry at hand while it is being walked through; the walk goes on with the
    // next.
    for (const [text, time] of this.sent) if (time > keptUntil && !arrived.has(text)) this.sent.delete(text);
    await this.app.start();
  }

  /** Waits for none of the messages to be shown or to leave. */
  private async quitInBurst(): Promise<void> {
    const name = `${this.own.login} in a hurry behind ${this.sent.size}`;
    await this.enterChat();
    for (let index = 0; index < TEXTS_IN_A_HURRY; index++) {
      const text = `${name}, ${index}.`;
      await send(this.app, text);
      // What the composer has not taken is passed over here, without an error or a repeat, as the
      // burst must go on to the restart.
      if (!(await messageField(this.app).textContent())) this.sent.set(text, performance.now());
    }
    await this.app.restart();
  }

  /** The server ends it, because the password was changed elsewhere. */
  private async loseSession(): Promise<void> {
    const { app, server, weather } = this;
    this.own = await changePassword(server, this.own);
    await app.button('Sign in').waitFor({ timeout: PATIENCE_MS });
    const signIn = async () => {
      // A server that is down lets nobody in, so each try first waits for the end of an outage. A
      // try that fails counts as false, and `until` makes the next.
      await weather.clear();
      await app.signIn(this.own);
      return true;
    };
    if (!(await until(() => signIn().catch(() => false)))) throw new Error('There is no way back in.');
  }

  /** Presses every "Redo" between the newest message and the first, and gives what the rows on the way say. */
  async lookThrough(): Promise<string[]> {
    await this.enterChat();
    // Each call presses the button and answers false while there is one, so this goes on until the
    // newest message is reached.
    await until(() => this.isAtNewest());
    // By the message's id: a row still loaded at the next step is read again but counted once,
    // while a message that exists twice under two ids keeps both entries.
    const texts = new Map<string, string>();
    const isAtStart = async () => {
      const rows = await historyOf(this.app).evaluate((list) => {
        for (const redo of list.querySelectorAll<HTMLElement>('.js-repeat-send')) redo.click();
        // The browser holds the position at 0 when this goes below it, so at the upper end the
        // next round merely looks again for older rows.
        list.scrollTop -= list.clientHeight;
        return [...list.querySelectorAll('.message[id]')].map(
          ({ id, textContent }) => [id, textContent ?? ''] as const,
        );
      });
      for (const [id, text] of rows) texts.set(id, text);
      // The greeting is written before either app starts, so its row marks the beginning of the
      // talk.
      return rows.some(([, text]) => text.includes(FIRST_TEXT));
    };
    await until(isAtStart);
    return [...texts.values()];
  }

  /** The last look ended at the first message, and a text may have failed since. */
  private async isAtNewest(): Promise<boolean> {
    const wayDown = this.app.page.locator('.dialog .js-scroll-down-btn');
    if (!(await wayDown.isVisible())) return true;
    // A real click would wait for a button that has hidden meanwhile.
    await wayDown.dispatchEvent('click');
    // False although the button has just been pressed, since the way down takes time. The next
    // call tells whether it is there.
    return false;
  }

  /**
   * A hidden counter reads as "0", to be comparable with the server's number.
   */
  async shownUnread(name: string): Promise<string> {
    const counter = chatRow(this.app, name).locator('.js-contact-notification');
    return (await counter.isVisible()) ? ((await counter.textContent())?.trim() ?? '') : '0';
  }
}

interface Entry {
  roomID: string;
  chatId: string;
  unreadCount: number;
}

interface StoredMessage {
  _id: string;
  message?: string;
  file?: { file: { originalName: string } };
}

async function entryOf({ knobs }: LocalServer, userId: string, otherId: string): Promise<Entry> {
  const { list } = (await knobs.requestAs(userId, 'GET /user/history/1')) as { list: Entry[] };
  // Only the first page of the list is asked for, so the chat must stand on it.
  return list.find(({ chatId }) => chatId === otherId) as Entry;
}

/** What the server has of the two people's talk, from the newest message. */
async function storedTexts(server: LocalServer, userId: string, otherId: string): Promise<string[]> {
  const { roomID } = await entryOf(server, userId, otherId);
  const texts: string[] = [];
  // Goes back page by page, each beginning at the last message of the one before, until a page
  // comes empty.
  for (let anchor = '0'; ; ) {
    const { messages } = (await server.knobs.requestAs(userId, `GET /message/list/${roomID}/${anchor}/old`)) as {
      messages: StoredMessage[];
    };
    // After a kill, a file may be in the composer again, and takes the next text along.
    const all = messages.flatMap(({ message = '', file }) => [file?.file.originalName ?? '', decipher(message)]);
    // A message with a file and a text gives two entries, the file's name and the text; what is
    // missing of the two is an empty string and drops out.
    texts.push(...all.filter(Boolean));
    const last = messages.at(-1);
    if (!last) return texts;
    anchor = last._id;
  }
}

/**
 * Three texts of which two are equal give 3 - 2 = 1.
 */
const repeated = (texts: string[]) => texts.length - new Set(texts).size;
const shownTwice = (rows: string[], texts: string[]) =>
  texts.filter((text) => rows.filter((row) => row.includes(text)).length > 1).length;
const absentFrom = (texts: string[], wanted: string[]) => {
  const present = new Set(texts);
  return wanted.filter((text) => !present.has(text));
};

/** BAD_DAY_SEED brings the same day again. */
export default function measure(): Promise<Figure[]> {
  const seed = Number(process.env.BAD_DAY_SEED ?? Date.now() % 100_000);
  console.error(`The bad day of seed ${seed}`);

  return World.during(async ({ launch, server }) => {
    const [anna, ben] = server.accounts;
    server.knobs.write(ben.id, anna.id, FIRST_TEXT);
    const dice = new Dice(seed);
    const weather = new Weather(server, dice);
    const begin = async (own: Account, other: Account, ownDice: Dice) =>
      new Writer(await (await launch()).signIn(own), own, other, ownDice, weather, server);
    // The writers run side by side. With dice of their own, the draws of one do not depend on how
    // fast the other gets on.
    const writers = await Promise.all([begin(anna, ben, new Dice(seed + 1)), begin(ben, anna, new Dice(seed + 2))]);

    await Promise.all(writers.map((writer) => writer.writeAll()));
    // Nobody has waited for the last outage, which may outlast the writing, and the server must
    // answer from here on.
    await weather.clear();

    const sent = writers.flatMap((writer) => [...writer.sent.keys()]);
    const missing = async () => absentFrom(await storedTexts(server, anna.id, ben.id), sent);
    // The result is not needed: what is missing after the patience is counted as lost below.
    await until(async () => {
      if ((await missing()).length === 0) return true;
      for (const writer of writers) await writer.lookThrough();
      return false;
    });
    const [lost, stored] = [await missing(), await storedTexts(server, anna.id, ben.id)];
    for (const text of lost) console.error(`Lost: ${text}`);

    const errandFaults = writers.map(async ({ errands }) => {
      await until(async () => {
        if (errands.faults().length === 0) return true;
        await errands.repeatFailed();
        return false;
      });
      // The drafts are looked at once, when the messages have settled or the patience for them is
      // over.
      return [...errands.faults(), ...(await errands.draftFaults())];
    });
    const faults = (await Promise.all(errandFaults)).flat();
    for (const fault of faults) console.error(fault);
    if (faults.length > 0) for (const { errands } of writers) console.error(errands.deeds.join(', '));

    // Three counts come together: repeats in the server's history, and texts in more than one row
    // in each of the two apps.
    const doubled = [repeated(stored)];
    for (const writer of writers) doubled.push(shownTwice(await writer.lookThrough(), stored));

    const wrongCounters = await Promise.all(
      writers.map(async (writer, index) => {
        const [own, other] = index === 0 ? [anna, ben] : [ben, anna];
        const counts = async () =>
          [await writer.shownUnread(other.name), (await entryOf(server, own.id, other.id)).unreadCount] as const;
        // Both numbers are fetched anew for each comparison, as either may lag behind. 7 on the
        // server must show as "7", 99 as "99", and 100 as "99+".
        const isEqual = await until(
          () => counts().then(([shown, stored]) => shown === (stored > 99 ? '99+' : String(stored))),
          10_000,
        );
        if (!isEqual) console.error(`${own.name} sees, and the server counts: ${(await counts()).join(', ')}`);
        return Number(!isEqual);
      }),
    );

    const none = { unit: 'messages', against: 0, limit: 1 };
    const sum = (counts: number[]) => counts.reduce((total, count) => total + count, 0);
    return [
      { name: 'Sent', value: sent.length, unit: 'messages', against: 0 },
      { name: 'Lost', value: lost.length, ...none },
      { name: 'Doubled', value: sum(doubled), ...none },
      { name: 'Lost, doubled, altered or astray in other chats', value: faults.length, ...none },
      { name: "Counters that differ from the server's", value: sum(wrongCounters), ...none },
    ];
  });
}
