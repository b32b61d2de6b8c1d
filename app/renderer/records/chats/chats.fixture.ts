/*
 * Builds chats, messages and server answers for the tests and the benchmark, and raises events as
 * the app's bus or socket would. Ids follow from the arguments, so a test can name a room or
 * message without keeping the object. The caller's `fields` are spread last and win over the
 * defaults.
 */
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, type BusEvents, channel, type EventName, eventBus, type Payload } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { encryptText } from '../../core/cipher';
import { MESSAGE_DIRECTION } from '../../core/consts';
import type { ChatAttributes, ChatMessage, ChatRoom, ChatUser } from './record/attributes';

type Names = typeof APP_EVENTS;
/**
 * Keeps the names whose event belongs to the bus, so `onBus` can check the payload against the
 * name.
 */
type BusKey = { [Key in keyof Names]: Names[Key] extends EventName<BusEvents> ? Key : never }[keyof Names];

/**
 * Read at each call, so sign in before building entries that should hold the user's id.
 */
export const ownId = (): string => loginUserManager.getUserId() ?? '';
export const onBus = <Key extends BusKey>(key: Key, ...payload: Payload<BusEvents, Names[Key]>) =>
  void eventBus.trigger(APP_EVENTS[key], ...payload);
export const onSocket = (name: keyof Names, payload?: unknown) =>
  raise(channel('socket-channel'), APP_EVENTS[name], payload);

export const answerOf = (list: unknown, more?: object) => ({ code: 1, data: { list, ...more }, time: 0 });

/** The id of a message that was written in this second. */
export const messageId = (second: number): string => second.toString(16).padStart(8, '0').padEnd(24, '0');

/**
 * `room` is merged into the default room, while a `room` inside `fields` would replace it whole.
 */
export function groupEntry(id: string, fields?: ChatAttributes, room?: ChatRoom): ChatAttributes {
  const users = [
    { id: ownId(), status: 0 },
    { id: 'ben', status: 3 },
  ];
  return {
    _id: `entry-${id}`,
    chatId: id,
    chatType: 3,
    roomID: `3-${id}`,
    lastUpdate: 1,
    room: { _id: id, name: id, users, usersCount: 2, userStatus: 0, ...room },
    ...fields,
  };
}

export function privateEntry(id: string, fields?: ChatAttributes, user?: ChatUser): ChatAttributes {
  const ids = { _id: `entry-${id}`, chatId: id, chatType: 1, roomID: `1-me-${id}` };
  return { ...ids, lastUpdate: 1, user: { _id: id, name: id, ...user }, ...fields };
}

/**
 * `_id` and `created` both come from `second`, so a higher second is a later message by either.
 */
export function incoming(roomID: string, second: number, fields?: ChatMessage): ChatMessage {
  return {
    _id: messageId(second),
    roomID,
    type: 1,
    created: second,
    message: fields?.message ?? encryptText(`Text ${second}`),
    direction: MESSAGE_DIRECTION.INCOMING,
    user: { _id: 'ben', name: 'Ben' },
    mentionedUserId: null,
    seenByCount: 0,
    ...fields,
  };
}

export function outgoing(roomID: string, second: number, fields?: ChatMessage): ChatMessage {
  const own = { direction: MESSAGE_DIRECTION.OUTGOING, user: { _id: ownId() }, localID: `_ ${second}` };
  return incoming(roomID, second, { ...own, ...fields });
}

/**
 * Shares its `localID` with `outgoing` of the same second: both have "_ 5" for 5, but here that is
 * the `_id` too.
 */
export const localCopy = (roomID: string, second: number): ChatMessage =>
  outgoing(roomID, second, { _id: `_ ${second}`, isSending: true });
