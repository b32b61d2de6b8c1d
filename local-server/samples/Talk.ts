import { CALL_STATUS, DIRECTION } from '../calls/Conference';
import type { Chat } from '../chats/Chat';
import { type Entry, saveEntry } from '../chats/entries';
import { found, idOf, randomId, type ServerState, type User } from '../core';
import { deleteMessages, editMessage } from '../messages/changing';
import { encipher } from '../messages/cipher';
import { type Content, MESSAGE_TYPE, SERVICE_ACTION, type ServiceMessage, type Written } from '../messages/content';
import { saveDraft } from '../messages/drafts';
import { saveMessages } from '../messages/forwarding';
import { type Message, newestMessageId } from '../messages/Message';
import { postServiceMessage, sendMessage } from '../messages/posting';
import { readUpTo } from '../messages/reading';
import { pinMessages } from '../pins/pinning';
import { setReaction } from '../reactions/toggling';
import { type SampleContent, sampleDocument } from '../suite/sampleDocument';
import type { PastClock } from './PastClock';
import { keepPastCall } from './pastCall';
import { withEntities } from './withEntities';

export type Attachment = Written & Pick<Content, 'forwardFromUserId' | 'forwardFromCreatedAt'>;

/** Writes one sample chat through the server's own rules, so that marks and counts come out as in a real one. */
export class Talk {
  private last?: Message;

  constructor(
    protected readonly state: ServerState,
    protected readonly clock: PastClock,
    /** As Anna sees it. */
    readonly chat: Chat,
  ) {}

  on(daysAgo: number, time: string): this {
    this.clock.goTo({ daysAgo, time });
    return this;
  }

  minutesAgo(minutesAgo: number): this {
    this.clock.goTo({ minutesAgo });
    return this;
  }

  /** Each is "login: text", or "login > text" for a reply to the message before it. */
  say(...lines: string[]): this {
    for (const line of lines) {
      const [, login = '', sign, text] = found(/^(\w+)(:| >) (.*)$/s.exec(line) ?? undefined, 'Speaker');
      this.send(login, { type: MESSAGE_TYPE.text, repliedMessageId: sign === ':' ? undefined : this.last?.id }, text);
    }
    return this;
  }

  /** Whoever writes has read what came before. */
  send(login: string, attachment: Attachment, text?: string): this {
    const written = { ...attachment, ...(text && this.enciphered(text)) };
    this.readBy(login).clock.tick();
    this.last = sendMessage(this.state, this.user(login), this.chat.roomID, randomId(), written);
    return this;
  }

  /** A new document of the suite, whose kind is that of its extension. */
  share(login: string, name: string, { caption, ...content }: { caption?: string } & SampleContent = {}): this {
    return this.send(login, sampleDocument(this.state, idOf(login), this.chat.roomID, name, content), caption);
  }

  /** Its author changes the message that was written last. */
  edit(text: string): this {
    const { id, authorId } = found(this.last, 'Message');
    this.clock.tick();
    editMessage(this.state, found(this.state.users.get(authorId), 'User'), id, this.enciphered(text));
    return this;
  }

  /** To the message that was written last. Each is "reaction login login ...". */
  react(...reactions: string[]): this {
    for (const [reaction = '', ...logins] of reactions.map((each) => each.split(' '))) {
      for (const login of logins)
        setReaction(this.state, this.user(login), found(this.last, 'Message').id, reaction, true);
    }
    return this;
  }

  /** Pins the message that was written last. */
  pinMessage(login: string, { pinForAll = true, notifyOthers = false } = {}): this {
    pinMessages(this.state, this.user(login), { ids: [found(this.last, 'Message').id], pinForAll, notifyOthers });
    return this;
  }

  /** Answers the message that was written last, which its author then deletes. */
  answerInVain(login: string, text: string): this {
    const { id, authorId } = found(this.last, 'Message');
    this.say(`${login} > ${text}`);
    deleteMessages(this.state, found(this.state.users.get(authorId), 'User'), [id], true);
    return this;
  }

  /** Anna keeps the message that was written last among her saved ones. */
  save(): this {
    this.clock.tick();
    saveMessages(this.state, this.user('anna'), [found(this.last, 'Message').id], [randomId()]);
    return this;
  }

  /** A private call as Anna saw it. One of no length was not taken. */
  call(direction: keyof typeof DIRECTION, seconds: number): this {
    const beginTime = this.state.now();
    this.keepCall(direction, seconds || 'missed');
    const status = seconds ? CALL_STATUS.finished : CALL_STATUS.missed;
    const userFrom = { _id: idOf('anna'), status, typeDirection: DIRECTION[direction] };
    const endTime = beginTime + seconds * 1000;
    return this.announce('anna', { actionType: SERVICE_ACTION.privateCall, userFrom, beginTime, endTime });
  }

  /** Only in the call history, and not in the chat. */
  keepCall(direction: keyof typeof DIRECTION, outcome: number | 'missed' | 'refused', isVideo = false): this {
    const beginTime = this.state.now();
    const seconds = typeof outcome === 'number' ? outcome : 0;
    this.clock.tick(seconds * 1000);
    const [byId = '', otherId = ''] =
      direction === 'outgoing' ? [idOf('anna'), this.chat.chatId] : [this.chat.chatId, idOf('anna')];
    keepPastCall(this.state, this.chat, {
      ...{ byId, rungIds: [otherId], cameIds: seconds ? [otherId] : [], isRefused: outcome === 'refused', isVideo },
      ...{ beginTime, endTime: beginTime + seconds * 1000 },
    });
    return this;
  }

  announce(login: string, serviceMessage: ServiceMessage): this {
    this.clock.tick();
    postServiceMessage(this.state, this.chat, idOf(login), serviceMessage);
    return this;
  }

  readBy(...logins: string[]): this {
    const newest = newestMessageId(this.state, this.chat.roomID);
    if (newest) for (const login of logins) readUpTo(this.state, this.user(login), newest);
    return this;
  }

  /** Clients send drafts in the clear. */
  draft(message: string): this {
    saveDraft(this.state, this.user('anna'), this.chat, { message });
    return this;
  }

  pin(): this {
    return this.markForAnna({ pinned: this.state.now() });
  }

  mute(): this {
    return this.markForAnna({ isMuted: 1 });
  }

  protected user(login: string): User {
    return found(this.state.users.get(idOf(login)), 'User');
  }

  private markForAnna(fields: Partial<Entry>): this {
    saveEntry(this.state, idOf('anna'), this.chat, fields);
    return this;
  }

  private enciphered(marked: string) {
    const { text, entities } = withEntities(marked, this.chat.roomID, (login) => this.user(login));
    return { message: encipher(text), entities };
  }
}
