import { privateChat } from '../chats/Chat';
import { type Area, findRoute, found, idOf, type Listener, randomId, type ServerState } from '../core';
import { encipher } from '../messages/cipher';
import { MESSAGE_TYPE, type Written } from '../messages/content';
import { newestMessageId, selectMessages } from '../messages/Message';
import { type MessageRecord, messageRecord } from '../messages/messageRecord';
import { sendMessage } from '../messages/posting';
import { answeringOf } from './answering';
import { setPresent } from './presence';

const ONLINE_IN_DEMO = ['benjamin', 'vera', 'clara', 'dmitry', 'priya', 'kirill', 'maria'];

/** Anybody can act without a window, through the same schemas and rights as with one. */
export const standIns = {
  listen({ state }) {
    if (state.options.isDemo) for (const login of ONLINE_IN_DEMO) setPresent(state, idOf(login), true);
    return undefined;
  },
  knobs,
} satisfies Area;

function knobs(state: ServerState, listener: Listener) {
  const user = (userId: string) => found(state.users.get(userId), 'User');
  const roomIDOf = (userId: string, to: string) => (to.includes('-') ? to : privateChat(user(userId), user(to)).roomID);

  function emitAs(userId: string, event: string, payload: unknown): void {
    found(listener.events.get(event), 'Event').handle({ state, me: user(userId), payload });
  }

  /** Gives the answer's `data`. For instance `requestAs(ben.id, 'POST /room/ID/leave')`; it takes no query. */
  async function requestAs(userId: string, address: string, body?: object): Promise<unknown> {
    const [method = '', path = ''] = address.split(' ');
    const { route, params } = findRoute(listener.routes, method, `/api/v2${path}`);
    const call = { state, me: user(userId), origin: listener.address, headers: {}, params, query: {}, body };
    return ((await route.handle(call)).body as { data: unknown }).data;
  }

  return {
    /** Any client event. A refusal is thrown. */
    emitAs,
    requestAs,
    goOnline: (userId: string): void => setPresent(state, userId, true),
    goOffline: (userId: string): void => setPresent(state, userId, false),
    /** `to` is a room id ("3-…"), or a user's id for the private chat. The text is enciphered on its way. */
    write(userId: string, to: string, text: string, more: Partial<Written> = {}): MessageRecord {
      const localID = randomId();
      const message = text && encipher(text);
      emitAs(userId, 'sendMessage', {
        type: MESSAGE_TYPE.text,
        message,
        ...more,
        roomID: roomIDOf(userId, to),
        localID,
      });
      const [sent] = selectMessages(state, 'WHERE authorId = ? AND localID = ?', userId, localID);
      return messageRecord(state, found(sent, 'Message'), userId);
    },
    /** What this server refuses, as another one would let it through. */
    writeUnchecked(userId: string, to: string, text: string, more: Partial<Written>): MessageRecord {
      const written = { type: MESSAGE_TYPE.text, message: encipher(text), ...more };
      const message = sendMessage(state, user(userId), roomIDOf(userId, to), randomId(), written);
      return messageRecord(state, found(message, 'Message'), userId);
    },
    type: (userId: string, to: string, isTyping = true): void =>
      emitAs(userId, 'sendtyping', { roomID: roomIDOf(userId, to), type: Number(isTyping) }),
    /** Up to the newest message, unless one is named. */
    read: (userId: string, to: string, messageId?: string): void =>
      emitAs(userId, 'read_message', { maxMessageId: messageId ?? newestMessageId(state, roomIDOf(userId, to)) }),
    renameRoom: (userId: string, roomId: string, name: string) => requestAs(userId, `PUT /room/${roomId}`, { name }),
    /** As under `npm start`: people without a window read, type and answer when they are written to. */
    letPeopleAnswer(pauseMs = 0): void {
      answeringOf(state).pauseMs = pauseMs;
    },
  };
}
