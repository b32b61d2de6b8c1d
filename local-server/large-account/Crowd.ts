/*
 * Fills the store with people, chats and messages that centre on Anna, writing records directly
 * and taking names, texts and authors from one seeded `Dice`. A caller adds people first, then a
 * chat, then its messages, because rooms and authors are given as user ids and messages as a chat.
 * `addMessages` leaves the chat read by its members; `leaveUnread` then undoes that for Anna
 * alone. The same calls in the same order draw the same people and words, so a new draw in the
 * middle shifts those after it.
 */
import { type Chat, privateChat, roomChat } from '../chats/Chat';
import { recount } from '../chats/counters';
import { saveEntry } from '../chats/entries';
import { found, idOf, type ServerState, type User } from '../core';
import { encipher } from '../messages/cipher';
import { type Content, MESSAGE_TYPE } from '../messages/content';
import { type Message, storeMessage } from '../messages/Message';
import { openChat } from '../messages/posting';
import { PERSON_COLORS } from '../people/pictures';
import { DAY_MS, FOUNDED } from '../people/seedPeople';
import { seatMember } from '../rooms/membership';
import { makeRoom, ROLE, saveRoom } from '../rooms/Room';
import { Dice } from './Dice';
import { NAMES, PHRASES, POSITIONS, ROOM_PLACES, ROOM_SUBJECTS } from './words';

/**
 * Shared by all crowds: two of them in one server begin with the same draws.
 */
const SEED = 20_240_115;
const MESSAGE_GAP_MS = 60_000;

/** Makes people, and Anna's chats with them, by the thousand: straight into the store, and telling nobody. */
export class Crowd {
  readonly dice = new Dice(SEED);
  readonly anna: User;
  /** Enciphered once: a text takes longer to encipher than to store. */
  private readonly texts = PHRASES.map(encipher);

  constructor(private readonly state: ServerState) {
    this.anna = found(state.users.get(idOf('anna')), 'User');
  }

  /**
   * The name pair is drawn first, so that a given name gets a family name from its own group.
   * `number` makes the id, and as milliseconds in `created` it also keeps people in the order of
   * their numbers.
   */
  addPerson(number: number): User {
    const { dice, state } = this;
    const [givenNames, familyNames] = dice.pick(NAMES);
    const userid = `colleague${number}`;
    return state.users.add({
      _id: idOf(userid),
      userid,
      name: `${dice.pick(givenNames)} ${dice.pick(familyNames)}`,
      position: dice.pick(POSITIONS),
      color: `0x${dice.pick(PERSON_COLORS)}`,
      created: FOUNDED + 30 * DAY_MS + number,
      lastSeen: state.now() - dice.below(30 * DAY_MS),
    });
  }

  /**
   * Takes the person if an earlier crowd made them, and draws from the dice only if not.
   */
  personNumbered(number: number): User {
    return this.state.users.get(idOf(`colleague${number}`)) ?? this.addPerson(number);
  }

  addPrivateChat(other: User): Chat {
    const chat = privateChat(this.anna, other);
    openChat(this.state, chat, this.anna._id);
    return chat;
  }

  /** The first of the others administers it. */
  addRoom(key: string, otherIds: string[], { isChannel = false, name = this.roomName(key) } = {}): Chat {
    const fields = { _id: idOf(`crowd ${key}`), name, created: FOUNDED, readOnly: isChannel ? 1 : 0 } as const;
    const room = saveRoom(this.state, makeRoom(fields));
    // The set drops ids that were drawn twice, so nobody is seated twice. Anna comes last; with no
    // others she would be at index 0 and administer the room herself.
    for (const [index, id] of [...new Set(otherIds), this.anna._id].entries()) {
      seatMember(this.state, room, { id, status: index === 0 ? ROLE.creator | ROLE.admin : 0 });
    }
    return roomChat(room._id);
  }

  /** Everybody has read them. The last is written at `endTime`. Without `contentAt` they are plain phrases. */
  addMessages(
    { roomID }: Chat,
    authorIds: string[],
    count: number,
    endTime: number,
    contentAt?: (index: number) => Content | undefined,
  ): Message[] {
    // Times run backwards from the end: of three messages, the first is two minutes before
    // `endTime`, the second one minute, the third exactly then. A phrase is drawn only where
    // `contentAt` gives nothing.
    const messages = Array.from({ length: count }, (_, index) =>
      storeMessage(this.state, {
        roomID,
        authorId: this.dice.pick(authorIds),
        localID: `${roomID} ${index}`,
        created: endTime - (count - 1 - index) * MESSAGE_GAP_MS,
        content: contentAt?.(index) ?? { type: MESSAGE_TYPE.text, message: this.dice.pick(this.texts) },
      }),
    );
    // One statement marks the room's entries together, and it has to follow the messages because
    // it needs the id of the last one.
    const sql = 'UPDATE entries SET isListed = 1, lastUpdate = ?, lastReadId = ? WHERE roomID = ?';
    this.state.store.run(sql, endTime, messages.at(-1)?.id ?? '', roomID);
    return messages;
  }

  /**
   * Call it after `addMessages`, which would otherwise set the read mark again.
   */
  leaveUnread(chat: Chat): void {
    saveEntry(this.state, this.anna._id, chat, { lastReadId: '' });
    recount(this.state, chat.roomID, this.anna._id);
  }

  private roomName(key: string): string {
    return `${this.dice.pick(ROOM_SUBJECTS)} ${this.dice.pick(ROOM_PLACES)} ${key}`;
  }
}
