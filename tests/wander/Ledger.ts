import { isDeepStrictEqual } from 'node:util';
import type { LocalServer } from '../../local-server';
import { decipher } from '../../local-server/messages/cipher';
import { MESSAGE_TYPE } from '../../local-server/messages/content';
import { type Message, selectMessages, visibleMessages } from '../../local-server/messages/Message';
import { findPin } from '../../local-server/pins/stored';
import type { RunningApp } from '../support/RunningApp';
import { chatsOf } from './chatsOf';
import { lookAtAll, lookAtLists, lookAtPhoto, lookAtWriting } from './eyes';
import type { Fate } from './Fate';
import type { Hands, Written } from './Hands';

/** After a press on such a name a text may be gone, or elsewhere. */
const TAKES_BACK = /delete|clear|leave|cancel (the forwarding|sending)|^stop$/i;
const GIVES_UP = /delete|clear|leave|edit|ArrowUp|forward|share|cancel sending|^stop$/i;
/** For all that waits to leave, once the line is well. */
const SETTLING_MS = 40_000;
/** Longer than anybody takes to undo what they have done, and than a draft waits for the next key. */
const QUIET_MS = 8000;
/** Until a text is kept, and page storage written. */
const KEEPING_MS = 1500;
/** For a page that begins anew to have all that the old one had. */
const PATIENCE_MS = 15_000;

/** All that somebody has written in chats since the last quiet moment. Then each text must be where it belongs. */
export class Ledger {
  private readonly written: (Written & { roomID?: string })[] = [];

  constructor(
    private readonly server: LocalServer,
    private readonly app: RunningApp,
    private readonly userId: string,
    private readonly hands: Hands,
    private readonly fate: Fate,
  ) {}

  add(written: Written): void {
    const { text, chat, found } = written;
    if (!chat || !found.texts[0]?.includes(text)) return;
    const roomID = chatsOf(this.server, this.userId).find(({ name }) => name && chat.startsWith(name))?.roomID;
    this.written.push({ ...written, roomID });
  }

  /** Waits until all is as it should be, and gives what is not. */
  async settle(): Promise<string[]> {
    const end = Date.now() + SETTLING_MS;
    // The page may be loading anew by itself.
    const judge = () => this.judge().catch((error) => [`FROZEN: ${error}`]);
    let breaches = await judge();
    while (breaches.length > 0 && Date.now() < end) {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      breaches = await judge();
    }
    this.written.length = 0;
    return breaches;
  }

  /** What the page has made of all that has happened is what it gets from the server when it begins anew. */
  async compareAnew(): Promise<string[]> {
    const before = await this.lookInQuiet();
    if (!before) return [];
    await this.fate.interrupt('reload');
    const { chat = '', ...shown } = before;
    // To open it anew reads what has come there.
    if (chat) for (const each of ['badge', `the chat ${chat}`]) delete shown[each];
    const { page } = this.app;
    // Groups name the writer of their last message, too, and opening one reads it.
    const name = page.locator('.js-chat-name').and(page.getByText(chat, { exact: true }));
    const row = page.locator('.contacts li[tabindex]').filter({ has: name }).first();
    const message = page.locator('.dialog-chat .message[id]').first();
    const open = () => row.click({ timeout: PATIENCE_MS }).then(() => message.waitFor({ timeout: PATIENCE_MS }));
    // It may have been opened from elsewhere, and not be in the list, or be empty.
    if (chat) await open().catch(() => {});
    let after = await this.lookAtAll();
    const common = () => Object.keys(shown).filter((each) => each in after);
    const isUnsent = (row = '') => row.endsWith('| Not sent');
    // What was under way to another chat when the page began anew counts as not sent, and the server still has its draft.
    const wasUnderWay = (each: string) => isUnsent(after[each]) && !isUnsent(shown[each]);
    const differing = () => common().filter((each) => after[each] !== shown[each] && !wasUnderWay(each));
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end; after = await this.lookAtAll()) {
      if (after.chat === chat && common().length > 1 && differing().length === 0) return [];
      await page.waitForTimeout(500);
    }
    return differing().map(
      (each) => `STALE: ${each} was ${JSON.stringify(shown[each])}, and anew it is ${JSON.stringify(after[each])}`,
    );
  }

  /** Once nothing moves any more, with the line there: a login may be awaited for longer. Nothing when that doesn't come. */
  private async lookInQuiet(): Promise<Record<string, string> | undefined> {
    let [seen, since] = [await this.lookAtAll(), Date.now()];
    for (const end = Date.now() + SETTLING_MS; Date.now() < end; await this.app.page.waitForTimeout(500)) {
      const now = await this.lookAtAll();
      const isOnline = this.server.state.lines.of(this.userId).some(({ isStandIn }) => !isStandIn);
      // A text on its way has raised its chat in this page alone.
      const unsent = await this.app.page.evaluate(() => localStorage.getItem('ls_unsent_messages')).catch(() => null);
      const isQuiet = isOnline && !unsent?.includes('"isSending":true') && isDeepStrictEqual(now, seen);
      if (!isQuiet) [seen, since] = [now, Date.now()];
      if (Date.now() - since > QUIET_MS) return seen;
    }
    return undefined;
  }

  /** Nothing but the badge while the page loads anew by itself. */
  private async lookAtAll(): Promise<Record<string, string>> {
    const badge = await this.app.inHost(({ container, TYPES }) => container.get(TYPES.BadgeService).displayTrayCount);
    return { badge, ...(await this.app.page.evaluate(lookAtAll).catch(() => ({}))) };
  }

  private async judge(): Promise<string[]> {
    return [...(await this.judgeTexts()), ...(await this.judgeLists()), ...(await this.judgePhoto())];
  }

  /** Each text is with its receivers, or still with its writer. */
  private async judgeTexts(): Promise<string[]> {
    const { state } = this.server;
    const messages = this.ownMessages();
    const drafts = JSON.stringify(state.store.all('SELECT draft FROM entries WHERE draft IS NOT NULL'));
    const { texts } = await this.app.page.evaluate(lookAtWriting);
    const stored = await this.app.page.evaluate(() =>
      ['ls_kept_texts', 'ls_unsent_messages'].map((key) => localStorage.getItem(key)).join(),
    );
    const kept = stored.replace(/[\da-f]{64,}/g, decipher);
    const wasPressed = (name: RegExp, since: number) =>
      this.hands.presses.some((press) => press.at > since && name.test(press.name));
    return this.written.flatMap(({ text, chat, roomID, isSent, at, found }) => {
      const rooms = messages.filter((message) => message.text.includes(text)).map(({ roomID }) => roomID);
      const isWaiting = [drafts, kept, ...texts].some((place) => place.includes(text));
      if (rooms[0] && roomID && rooms[0] !== roomID && !found.isComment && !wasPressed(GIVES_UP, at))
        return [`MISSENT: "${text}" for ${chat} has arrived in ${rooms}`];
      if (rooms.length > 0 || isWaiting || this.fate.closedChats.has(String(chat))) return [];
      if (at < this.fate.crashedAt && this.fate.crashedAt - at < KEEPING_MS) return [];
      const isGivenUp =
        wasPressed(isSent ? TAKES_BACK : GIVES_UP, at) || (found.isEdit && wasPressed(/^(Escape|Cancel)$/, at));
      return isGivenUp ? [] : [`LOST: "${text}" for ${chat}${isSent ? ', which was sent' : ''}`];
    });
  }

  private ownMessages(): { roomID: string; text: string }[] {
    return selectMessages(this.server.state, 'WHERE authorId = ?', this.userId)
      .filter(({ content }) => content.message && !content.forwardFromUserId)
      .map(({ content, roomID }) => ({ roomID, text: decipher(String(content.message)) }));
  }

  /** Counters and the open history agree with the server. */
  private async judgeLists(): Promise<string[]> {
    const { state } = this.server;
    const { rows, messages, unsent } = await this.app.page.evaluate(lookAtLists);
    const ids = messages.map(({ id }) => id);
    const chats = chatsOf(this.server, this.userId);
    const miscounted = rows.flatMap(({ name, unread }) => {
      const chat = chats.find((each) => each.name === name);
      if (!chat || unread.includes('+') || Number(unread) === chat.unreadCount) return [];
      return [`COUNTER: ${name} shows ${unread} unread, and the server has ${chat.unreadCount}`];
    });

    const [first = '', last = first] = [ids[0], ids.at(-1)];
    const roomID = selectMessages(state, 'WHERE id = ?', first)[0]?.roomID ?? '';
    const inRoom = visibleMessages(state, this.userId, roomID, 'AND messages.id BETWEEN ? AND ?', first, last);
    const missing = inRoom.filter(({ id, content }) => !content.serviceMessage && !ids.includes(id));
    const ghosts = ids.filter((id) => !inRoom.some((message) => message.id === id));
    const differing = messages.flatMap(({ id, ...shown }) => {
      const message = inRoom.find((each) => each.id === id);
      const held = message && this.asShown(message);
      return held && !isDeepStrictEqual(held, shown) ? [[id, shown, held]] : [];
    });
    const arrived = this.ownMessages().map(({ text }) => text);
    return [
      ...miscounted,
      ...unsent.underWay.map((text) => `STUCK: "${text}" is still being sent`),
      ...unsent.failed
        .filter((text) => arrived.includes(text))
        .map((text) => `STUCK: "${text}" is said not to have been sent, though it has arrived`),
      ...differing.map(
        (each) => `HISTORY: a message is shown otherwise than the server has it: ${JSON.stringify(each)}`,
      ),
      ...missing.map(({ id }) => `HISTORY: message ${id} is missing in the open chat`),
      ...ghosts.map((id) => `HISTORY: message ${id} is still shown, though it was deleted`),
    ];
  }

  /** The photo in sight has its neighbours. One that was deleted may still be named: to step there says so. */
  private async judgePhoto(): Promise<string[]> {
    const photo = await this.app.page.evaluate(lookAtPhoto);
    if (!photo) return [];
    const { state, knobs } = this.server;
    const messages = selectMessages(state, 'WHERE instr(content, ?)', photo.file);
    if (messages.length === 0) return [`PHOTO: ${photo.file} is still shown, though it was deleted`];
    // A forward shows the same file among other photos.
    for (const { id } of messages) {
      // Nothing in a chat that she has left.
      const answer = knobs.requestAs(this.userId, `GET /user/media/image/${id}`);
      const place = Object(await answer.catch(() => undefined));
      const { nextImageMessageId: next, prevImageMessageId: previous } = place;
      if ((photo.hasNext || !next) && (photo.hasPrevious || !previous)) return [];
    }
    return [`PHOTO: an arrow is missing beside ${photo.file}`];
  }

  /** Nothing for what is more than plain text. */
  private asShown({ id, content: { type, message = '', entities = [], serviceMessage, repliedMessageId } }: Message) {
    if (type !== MESSAGE_TYPE.text || serviceMessage || repliedMessageId || entities.length > 0) return undefined;
    const { state } = this.server;
    return {
      text: decipher(message),
      reactionCount: state.store.value<number>('SELECT count(*) FROM reactions WHERE messageId = ?', id),
      isPinned: findPin(state, id, this.userId) !== undefined,
    };
  }
}
