import type { Page } from 'playwright';
import type { LocalServer } from '../../local-server';
import { CHAT_TYPE } from '../../local-server/chats/entries';
import { decipher } from '../../local-server/messages/cipher';
import { MESSAGE_TYPE } from '../../local-server/messages/content';
import { type Message, selectMessages } from '../../local-server/messages/Message';
import { chatsOf } from './chatsOf';
import { noteSends, type SendInSight } from './notes';

interface Send {
  text: string;
  /** Where it may arrive. Nothing when that could not be told. */
  roomIDs?: string[];
  forwardedCount: number;
  isResent: boolean;
}

const TYPED: number[] = [MESSAGE_TYPE.text, MESSAGE_TYPE.file];

/** As it was typed, whatever became of blanks and line breaks. */
const squash = (text: string) => text.replace(/\s/g, '');

/** What stood in sight whenever somebody sent something. Only that may arrive: there, and as often as it was sent. */
export class Sends {
  private readonly sends: Send[] = [];
  /** The newest of the samples. */
  private readonly lastRow: number;

  constructor(
    private readonly server: LocalServer,
    private readonly userId: string,
  ) {
    this.lastRow = server.state.store.value('SELECT max(rowid) FROM messages') ?? 0;
  }

  /** At the start of each program. */
  async follow(page: Page): Promise<void> {
    await page.exposeFunction('tellOfSend', (send: SendInSight) => this.add(send));
    await page.addInitScript(noteSends);
    // A page that is just loading anew by itself runs it then.
    await page.evaluate(noteSends).catch(() => {});
  }

  judge(): string[] {
    const own = selectMessages(this.server.state, 'WHERE authorId = ? AND rowid > ?', this.userId, this.lastRow);
    return [...new Set(own.map(({ roomID }) => roomID))].flatMap((roomID) => {
      const sends = this.sends.filter(({ roomIDs }) => roomIDs?.includes(roomID) ?? true);
      const messages = own.filter((message) => message.roomID === roomID);
      return [...judgeForwards(roomID, sends, messages), ...judgeTexts(roomID, sends, messages)];
    });
  }

  private add({ chats, text, ...send }: SendInSight): void {
    const own = chatsOf(this.server, this.userId);
    const roomIDs = chats.flatMap((name) => own.find((chat) => name && chat.name === name)?.roomID ?? []);
    this.sends.push({ ...send, text: squash(text), roomIDs: roomIDs.length === chats.length ? roomIDs : undefined });
  }
}

function judgeForwards(roomID: string, sends: Send[], messages: Message[]): string[] {
  const arrived = messages.filter(({ content }) => content.forwardFromUserId).length;
  const sent = sends.reduce((sum, { forwardedCount }) => sum + forwardedCount, 0);
  // A message's own menu saves it, too.
  if (arrived <= sent || roomID.startsWith(String(CHAT_TYPE.favorites))) return [];
  return [`FORWARDED: ${arrived} forwards have arrived in ${roomID}, and ${sent} were sent there`];
}

function judgeTexts(roomID: string, sends: Send[], messages: Message[]): string[] {
  // What is forwarded without its sender comes as another text of one's own.
  if (sends.some(({ isResent }) => isResent)) return [];
  const arrived = messages.flatMap(({ content: { type, message, forwardFromUserId } }) =>
    message && TYPED.includes(type) && !forwardFromUserId ? squash(decipher(message)) : [],
  );
  return [...new Set(arrived)].flatMap((text) => {
    const [arrivedCount, sentCount] = [arrived, sends.map((send) => send.text)].map(
      (texts) => texts.filter((each) => each === text).length,
    ) as [number, number];
    if (arrivedCount <= sentCount) return [];
    return [
      `${sentCount > 0 ? 'DOUBLED' : 'MISSENT'}: "${text}" has arrived ${arrivedCount} times in ${roomID}, and was sent there ${sentCount} times`,
    ];
  });
}
