/*
 * Listens to the server's events and raises the page's own in their place, on the event bus or on
 * "socket-channel". Some are passed on by table; the others go through handlers that rename,
 * complete, split or drop them, and a few also change the session. A handler gets its payload
 * twice, as a record that can be read without checks and as it came, because the raw one may be
 * null or a list. All of it runs synchronously, so the order of the statements in a handler is the
 * order the page sees.
 */
import {
  APP_EVENTS,
  type BusEvents,
  channel,
  type EventName,
  eventBus,
  type Payload,
  type SocketChannel,
} from '../../core/bus';
import { CHAT_TYPES, COMMAND_ENUM, MESSAGE_DIRECTION, MUTE, TYPING_STATE } from '../../core/consts';
import { getChatIdFromRoomID } from '../../core/helpers';
import { attempt, type WebLogger } from '../../core/logging';
import { loggable } from '../logging';
import { asRecord, loginUserManager as session } from '../session';
import { toIncomingCall } from './incomingCall';
import { PASSED_TO_BUS, PASSED_TO_CHANNEL } from './passedOnEvents';
import type { SocketConnection } from './SocketConnection';
import type { ServerPayloads, Told } from './serverPayloads';

/** `fields` is the payload itself when that is a record, else empty. */
type Handler<Payload> = (fields: Payload, payload: Payload) => void;
/**
 * Every name is optional, so each group below can hold just its own part, while a name that
 * ServerPayloads doesn't declare fails to compile.
 */
type Handlers = { [Name in keyof ServerPayloads]?: Handler<ServerPayloads[Name]> };

// One packet may raise many events, one for each message of a list: a failure costs only its own.
const attemptToRaise = (name: string, raise: () => unknown) => attempt(`The event ${name} was not handled`, raise);
const toBus = <Name extends EventName<BusEvents>>(name: Name, ...payload: Payload<BusEvents, Name>) =>
  attemptToRaise(name, () => eventBus.trigger(name, ...payload));
const toChannel = <Name extends EventName<SocketChannel>>(name: Name, ...payload: Payload<SocketChannel, Name>) =>
  attemptToRaise(name, () => channel('socket-channel').trigger(name, ...payload));
/**
 * Anything but a list counts as an empty one, and empty entries are left out: 5 gives [], and
 * [null, message] gives [message].
 */
const listOf = <Entry>(value: Entry[] | undefined): Entry[] => (Array.isArray(value) ? value.filter(Boolean) : []);
/**
 * A null id in a payload must not count as the user when getUserId answers null as well.
 */
const isMe = (userId: unknown) => Boolean(userId) && userId === session.getUserId();

const UPLOAD_ACTIONS: unknown[] = [
  TYPING_STATE.SEND_FILE,
  TYPING_STATE.SEND_AUDIO,
  TYPING_STATE.SEND_VIDEO,
  TYPING_STATE.SEND_IMAGE,
];
/**
 * Laid over a message of the user's own that comes from the server, so that it no longer counts as
 * being on its way.
 */
const OWN_MESSAGE = {
  direction: MESSAGE_DIRECTION.OUTGOING,
  isSending: false,
  isFailed: false,
  isFileUploading: false,
};

/**
 * The draft goes first and is told only the room, while DELETE_ROOM gets the payload as it came.
 */
const removeChat: Handler<ServerPayloads['room_deleted']> = ({ roomID }, payload) => {
  toBus(APP_EVENTS.DELETE_DRAFT_MESSAGE, { roomID });
  toBus(APP_EVENTS.DELETE_ROOM, payload);
};

type RingingEnd =
  | typeof APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT
  | typeof APP_EVENTS.CONFERENCE_CANCEL_MINE
  | typeof APP_EVENTS.CONFERENCE_ANSWER_MINE;

/**
 * Makes a handler that announces how the ringing ended and then hides the notification. Each event
 * is attempted on its own, so the notification is hidden even if a listener of the first one
 * fails.
 */
function endRinging(name: RingingEnd): Handler<Told<RingingEnd>> {
  return (_fields, payload) => {
    toBus(name, payload);
    toBus(APP_EVENTS.SIDEBAR_CALL_NOTIFICATION_HIDE);
  };
}

const USER_EVENTS: Handlers = {
  // Unlike the events in PASSED_TO_CHANNEL, this one and the next are dropped when their payload
  // is null or missing.
  onlinestatus: (_fields, payload) => payload && toChannel(APP_EVENTS.ONLINE_STATUS, payload),
  incallstatus: (_fields, payload) => payload && toChannel(APP_EVENTS.IN_CALL_STATUS, payload),
  user_updated(fields) {
    toChannel(APP_EVENTS.USER_DATA_CHANGE, fields);
    // Comes after the announcement, so a listener that reads the session during USER_DATA_CHANGE
    // still finds the former data.
    if (isMe(fields._id)) session.updateUser(asRecord(fields.user));
  },
  // Only a literal true turns it on; a missing state turns it off.
  set_donotdisturb_self: ({ state }) => session.updateUser({ doNotDisturb: state === true }),
  logout: ({ userId }) => isMe(userId) && toBus(APP_EVENTS.FORCED_LOGOUT),
};

const CHAT_EVENTS: Handlers = {
  new_room(fields) {
    if (!fields.conversation) return;
    // The id is built from the conversation, 'c' becoming '3-c', but a roomID in the payload wins
    // because the fields are spread after it.
    toBus(APP_EVENTS.NEW_ROOM, { roomID: `${CHAT_TYPES.ROOM}-${asRecord(fields.conversation)._id}`, ...fields });
  },
  added_to_chat: ({ roomID }) => toBus(APP_EVENTS.NEW_ROOM, { roomID }),
  room_deleted: removeChat,
  history_deleted: removeChat,
  history_action(fields) {
    const isTyping = fields.action === TYPING_STATE.TYPING;
    if (!isTyping && !UPLOAD_ACTIONS.includes(fields.action)) return;
    const [on, off] = isTyping ? [TYPING_STATE.ON, TYPING_STATE.OFF] : [TYPING_STATE.FILE_ON, TYPING_STATE.FILE_OFF];
    // Whatever isn't "start" counts as the end, even a missing command.
    const type = fields.command === COMMAND_ENUM.start ? on : off;
    toBus(APP_EVENTS.MESSAGE_TYPING, Object.assign(fields, { type, userID: fields.userId }));
  },
  mute({ action, target: chatId, type }) {
    if (typeof chatId !== 'string') return;
    // The mute list changes before the event is raised, because listeners may look the chat up
    // there.
    session.toggleMuteChat({ action: String(action), chatId, type: type as number | undefined });
    toBus(APP_EVENTS.CHAT_MUTE_TOGGLED, { chatId, muted: Number(action === MUTE.MUTE) });
  },
  history_notifications(fields) {
    const { roomID, action } = fields;
    if (typeof roomID !== 'string') return;
    const chatId = getChatIdFromRoomID(roomID, session.getUserId() ?? undefined);
    // If the room yields no chat, the mute list stays as it is, yet the change is still announced
    // with the roomID.
    if (chatId) session.toggleMuteChat({ ...fields, roomID, chatId });
    toBus(APP_EVENTS.CHAT_MUTE_TOGGLED, { roomId: roomID, chatId, muted: Number(action === MUTE.MUTE) });
  },
};

const MESSAGE_EVENTS: Handlers = {
  newmessage(message, payload) {
    // They differ when the payload was no record and `fields` is an empty substitute. Going on
    // would announce a message without content.
    if (message !== payload) return;
    // The key alone decides, so a serviceMessage of null counts too. Such a message is raised
    // twice, the second time as an ordinary one.
    if ('serviceMessage' in message) toBus(APP_EVENTS.NEW_SERVICE_MESSAGE, message);
    Object.assign(message, isMe(message.userID) ? OWN_MESSAGE : { direction: MESSAGE_DIRECTION.INCOMING });
    toBus(APP_EVENTS.NEW_MESSAGE, message);
  },
  updatemessages({ messageList }) {
    for (const message of listOf(messageList)) {
      toBus(asRecord(message).deleted ? APP_EVENTS.DELETE_MESSAGE : APP_EVENTS.UPDATE_MESSAGE, message);
    }
  },
  message_deleted(_fields, messages) {
    for (const message of listOf(messages)) toBus(APP_EVENTS.DELETE_MESSAGE, message);
  },
  reactions_changed({ roomId, messages }) {
    // The packet names the room once for all its messages, so it is copied into each, over any
    // roomId the message has.
    for (const message of listOf(messages)) toChannel(APP_EVENTS.REACTIONS_CHANGED, { ...message, roomId });
  },
  messagesPinned({ ids, chatId, pinnedForAll }) {
    // The page's event is about one message: ids ['a', 'b'] raise two events, in that order.
    for (const messageId of listOf(ids)) toChannel(APP_EVENTS.MESSAGES_PINNED, { messageId, chatId, pinnedForAll });
  },
  messagesUnpinned({ ids, chatId }) {
    for (const messageId of listOf(ids)) toChannel(APP_EVENTS.MESSAGES_UNPINNED, { messageId, chatId });
  },
};

const CALL_EVENTS: Handlers = {
  conference_request(fields) {
    if (fields.confInfo) toBus(APP_EVENTS.START_INCOMING_CALL, toIncomingCall(fields, session.getUserId()));
  },
  conference_cancel_participant: endRinging(APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT),
  conference_cancel_mine: endRinging(APP_EVENTS.CONFERENCE_CANCEL_MINE),
  conference_answer_mine: endRinging(APP_EVENTS.CONFERENCE_ANSWER_MINE),
  // Here the ids stay together in one event, which is raised with an empty list if none came.
  conference_deleted: ({ ids }) => toBus(APP_EVENTS.CONFERENCE_DELETE, listOf(ids)),
  conference_doc_sharing_started(fields) {
    const { callId, conferenceId, userId, veskoUserId } = fields;
    // The callId goes before the conferenceId: 'call' and 'conf' give 'call'. The sharing event
    // that follows still carries both.
    toChannel(APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT, {
      conferenceId: callId ?? conferenceId,
      userId,
      veskoUserId,
    });
    toChannel(APP_EVENTS.NERLODOCUMENT_SHARING_START, fields);
  },
};

const CALL_ENDINGS = ['cancel_participant', 'cancel_mine', 'cancel_mine_another', 'exit_mine', 'exit_participant'];

function logEvents(connection: SocketConnection, log: WebLogger): void {
  for (const name of ['new_room', 'room_new', 'logout']) {
    connection.on(name, (payload) => log.debug(`Socket event - ${name}: ${loggable(payload)}`));
  }
  for (const name of CALL_ENDINGS.map((ending) => `conference_${ending}`)) {
    // asRecord keeps the log line from failing on an empty payload.
    connection.on(name, (payload) => log.debug(`Socket: ${name} ${asRecord(payload).confId}`, loggable(payload)));
  }
  connection
    .on('conference_request', (payload) => log.debug(`Socket: conference_request, response: ${loggable(payload)}`))
    .on('conference_failed', (payload) => log.warn('Socket: conference_failed', loggable(payload)));
}

/** Turns every server event into the page's own events, at once and in the order of arrival. */
export function registerServerEvents(connection: SocketConnection, log: WebLogger): void {
  logEvents(connection, log);
  // Listeners add up, so a name that stood in a table and also among the handlers would be raised
  // twice.
  for (const [name, raised] of Object.entries(PASSED_TO_BUS)) connection.on(name, (payload) => toBus(raised, payload));
  for (const [name, raised] of Object.entries(PASSED_TO_CHANNEL)) {
    connection.on(name, (payload) => toChannel(raised, payload));
  }
  // The one place where the server's unchecked words take on the types that are declared for them.
  const handlers = { ...USER_EVENTS, ...CHAT_EVENTS, ...MESSAGE_EVENTS, ...CALL_EVENTS } as Record<
    string,
    Handler<unknown>
  >;
  // The groups are merged by name: if two of them held the same one, the later group's handler
  // would silently replace the earlier.
  for (const [name, handle] of Object.entries(handlers)) {
    connection.on(name, (payload) => handle(asRecord(payload), payload));
  }
}
