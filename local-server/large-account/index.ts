/*
 * Builds big accounts for trying out long lists and long chats. `bulk` makes people first, then
 * Anna's private chats with the first of them, then rooms, the last of which is the pinned chat if
 * there are enough people. The knobs add one single chat each to whatever is there. Each entry
 * point makes its own `Crowd`, so its draws begin anew and do not depend on what ran before.
 */
import type { Chat } from '../chats/Chat';
import { saveEntry } from '../chats/entries';
import { type Area, idOf, type ServerState, type User } from '../core';
import { DAY_MS } from '../people/seedPeople';
import { EVERYBODY, storePin } from '../pins/stored';
import { Crowd } from './Crowd';
import { livelyTalk } from './livelyTalk';

/** For each chat of the account: 5,000 are 3,000 private ones, 100 channels and 1,900 groups, among 10,000 people. */
const SHARE = { privateChats: 0.6, channels: 0.02, people: 2, largestGroup: 0.4 };

const PIN_COUNT = 500;
/**
 * Counts Benjamin and 119 numbered colleagues, but not Anna, who writes the messages.
 */
const READER_COUNT = 120;

export const largeAccount = {
  bulk,
  knobs: (state) => ({
    /** A group of Anna, Ben and Vera with this many messages, all read. Gives its room id, and tells nobody. */
    addLongChat(messageCount = 100_000): string {
      const crowd = new Crowd(state);
      const others = ['benjamin', 'vera'].map(idOf);
      const chat = crowd.addRoom(`long ${messageCount}`, others, { name: `${messageCount} messages` });
      crowd.addMessages(chat, [crowd.anna._id, ...others], messageCount, state.now());
      return chat.roomID;
    },
    /** One of Anna and Ben, with links and pictures among the messages. */
    addLivelyChat(messageCount = 2500): string {
      const crowd = new Crowd(state);
      const ben = idOf('benjamin');
      const chat = crowd.addRoom(`lively ${messageCount}`, [ben], { name: `${messageCount} lively messages` });
      crowd.addMessages(chat, [crowd.anna._id, ben], messageCount, state.now(), livelyTalk(state));
      return chat.roomID;
    },
    /** A group in which every fourth message is pinned, and Anna's last one was read by all 120 others. */
    addPinnedChat: (pinCount = PIN_COUNT): string => addPinnedChat(state, pinCount).roomID,
  }),
} satisfies Area;

function addPinnedChat(state: ServerState, pinCount: number): Chat {
  const crowd = new Crowd(state);
  // Numbers 1 to 119. After `bulk` these people exist already and are reused, so the total of
  // people stays the same.
  const readers = Array.from({ length: READER_COUNT - 1 }, (_, index) => crowd.personNumbered(index + 1)._id);
  const chat = crowd.addRoom(`pins ${pinCount}`, [idOf('benjamin'), ...readers], { name: `${pinCount} pins` });
  // With 500 pins this makes 2,000 messages, and indexes 0, 4, 8 and so on up to 1,996 get pinned.
  const messages = crowd.addMessages(chat, [crowd.anna._id], pinCount * 4, state.now() - DAY_MS);
  for (const message of messages.filter((_, index) => index % 4 === 0)) storePin(state, message, EVERYBODY);
  return chat;
}

function bulk(state: ServerState, chatCount: number): void {
  const crowd = new Crowd(state);
  const { dice, anna } = crowd;
  // Rounds up, so a small account still has some of each share: 60 chats give 36 private ones, 2
  // channels and 120 people.
  const share = (part: number) => Math.ceil(chatCount * part);
  const people = Array.from({ length: share(SHARE.people) }, (_, index) => crowd.addPerson(index + 1));
  const idsOf = (users: User[]) => users.map(({ _id }) => _id);
  // Two to four draws, in which a person may come up twice; `addRoom` removes the repeats.
  const fewIds = () => idsOf(Array.from({ length: 2 + dice.below(3) }, () => dice.pick(people)));
  const now = state.now();

  // One chat in twelve, by chance, stays unread, and then Anna is none of its authors. The last
  // message is at least a day old and at most about a year older than that.
  function fill(chat: Chat, authorIds: string[]): void {
    const isUnread = dice.oneIn(12);
    const authors = isUnread ? authorIds.filter((id) => id !== anna._id) : authorIds;
    crowd.addMessages(chat, authors, 1 + dice.below(3), now - DAY_MS - dice.below(365 * DAY_MS));
    if (isUnread) crowd.leaveUnread(chat);
    if (dice.oneIn(25)) saveEntry(state, anna._id, chat, { isMuted: 1 });
  }

  const partners = people.slice(0, share(SHARE.privateChats));
  for (const partner of partners) fill(crowd.addPrivateChat(partner), [anna._id, partner._id]);

  // For 5,000 chats there are 2,000 rooms: number 1 is the largest group, 2 to 101 are channels,
  // 102 to 1,999 are groups, and 2,000 is the pinned chat.
  for (let number = 1; number <= chatCount - partners.length; number++) {
    const isLargest = number === 1;
    if (number === chatCount - partners.length && people.length >= READER_COUNT) {
      addPinnedChat(state, PIN_COUNT);
      continue;
    }
    const isChannel = !isLargest && number <= share(SHARE.channels) + 1;
    // Anna takes the place left by the minus one, so 5,000 chats give a largest group of exactly
    // 2,000.
    const others = isLargest ? idsOf(people.slice(0, share(SHARE.largestGroup) - 1)) : fewIds();
    const chat = crowd.addRoom(String(number), others, { isChannel, name: isLargest ? 'All hands' : undefined });
    // In a channel only the first member, its administrator, writes.
    fill(chat, isChannel ? others.slice(0, 1) : [anna._id, ...others]);
  }
}
