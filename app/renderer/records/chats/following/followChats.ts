import { loginUserManager } from '../../../connection/session';
import { appStateManager } from '../../../core/app-state';
import { APP_EVENTS, type BusEvents, channel, eventBus, type Handlers, type SocketChannel } from '../../../core/bus';
import { route } from '../../living';
import type { ReadNotice } from '../../messages';
import { missedCounters } from '../counters/MissedCountersModel';
import type { DraftNotice, TypingNotice } from '../events';
import { tellLists } from '../list/ChatsCollection';
import type { ChatAttributes, ChatMessage, ChatRoom } from '../record/attributes';
import { type AnyChat, livingChats } from '../record/BaseChatModel';
import { ChatModel } from '../record/ChatModel';
import { toLastMessage } from '../record/parseChatEntry';
import { PEOPLE_EVENTS } from '../record/peopleNews';
import {
  takeChangedMessage,
  takeDeletion,
  takeDraft,
  takeMessage,
  takeReadNotice,
  takeUploadProgress,
} from './messageEvents';
import { outdateAnswers, refreshChat, roomsAwaitingNetwork, tellChats } from './refreshChat';
import { takeTyping } from './takeTyping';

const { byRoom, byEntry } = livingChats;

/** A handler of events that name a room. One that names none is ignored. */
function inRoom<Payload>(handle: (roomID: string, payload: Payload) => void) {
  return (payload: (Payload & { roomID?: unknown }) | undefined) => {
    if (typeof payload?.roomID === 'string' && payload.roomID !== '') handle(payload.roomID, payload);
  };
}

/** The server would answer differently about this chat now, named by its room or its entry. */
function outdate(id: string, take?: (chat: ChatModel) => void): void {
  outdateAnswers(id, take);
  tellLists((list) => list.outdate(id));
}

/** Like `inRoom`, for events that change what the server would answer about the chat. */
function changeInRoom<Payload>(take: (chat: ChatModel, payload: Payload) => void) {
  return inRoom<Payload>((roomID, payload) => {
    const takeChange = (chat: ChatModel) => take(chat, payload);
    outdate(roomID, takeChange);
    tellChats(roomID, takeChange);
  });
}

function deliverMessage(roomID: string, message: ChatMessage, isLocal: boolean): void {
  const take = (chat: ChatModel) => takeMessage(chat, toLastMessage({ ...message, messageId: message._id }), isLocal);
  outdateAnswers(roomID, take);
  // The lists come first, so that a chat which they add for this message hears it too.
  tellLists((list) => (isLocal ? list.showWrittenChat(roomID) : list.expectChat(roomID, message._id)));
  if (byRoom.find(roomID).length === 0) return;
  tellChats(roomID, take);
  tellLists((list) => list.putInFront(roomID));
}

function changeEntry(entryId: string | null | undefined, take: (chat: AnyChat) => void): void {
  outdate(entryId ?? '');
  byEntry.tell(entryId, (chat) => {
    outdate(chat.roomID ?? '');
    take(chat);
  });
}

function setPin(entryId: string | undefined, pinned: number | undefined): void {
  changeEntry(entryId, (chat) => chat.set({ pinned }));
}

const BUS_EVENTS = {
  [APP_EVENTS.NEW_MESSAGE]: inRoom<ChatMessage>((roomID, message) => deliverMessage(roomID, message, false)),
  [APP_EVENTS.NEW_LOCAL_MESSAGE]: inRoom<ChatMessage>((roomID, message) => deliverMessage(roomID, message, true)),
  [APP_EVENTS.UPDATE_MESSAGE]: changeInRoom(takeChangedMessage),
  [APP_EVENTS.UPDATE_PREVIEW_MESSAGE]: inRoom<ChatMessage>((roomID, message) =>
    tellChats(roomID, (chat) => takeUploadProgress(chat, message)),
  ),
  [APP_EVENTS.READ_MESSAGES]: changeInRoom<ReadNotice>(takeReadNotice),
  [APP_EVENTS.DELETE_MESSAGE]: changeInRoom(takeDeletion),
  [APP_EVENTS.DRAFT]: inRoom<DraftNotice>((roomID, draft) => {
    outdate(roomID);
    tellLists((list) => list.expectChat(roomID));
    tellChats(roomID, (chat) => takeDraft(chat, draft));
  }),
  [APP_EVENTS.MESSAGE_TYPING]: inRoom<TypingNotice>((roomID, notice) =>
    tellChats(roomID, (chat) => takeTyping(chat, notice)),
  ),
  [APP_EVENTS.UPDATE_CHAT]: inRoom<ChatRoom>((roomID, update) => {
    outdate(roomID, (chat) => chat.handleModelChange(update));
    byRoom.tell(roomID, (chat) => {
      const wasClosed = chat.hasGuestActionsForbidden();
      chat.handleModelChange(update);
      // The server keeps the last message and the counters from whoever may not read the room.
      if (chat.hasGuestActionsForbidden() !== wasClosed) refreshChat(roomID);
    });
  }),
  [APP_EVENTS.NEW_ROOM]: inRoom((roomID) => tellLists((list) => list.expectChat(roomID))),
  [APP_EVENTS.NEW_LOCAL_ROOM]: inRoom((roomID) => tellLists((list) => list.openNewGroup(roomID))),
  [APP_EVENTS.DELETE_ROOM]: inRoom((roomID) => tellLists((list) => list.dropChat(roomID))),
  [APP_EVENTS.CHAT_MUTE_TOGGLED]({ roomId, chatId, muted }) {
    const take = (chat: AnyChat) => chat.set({ isMuted: muted });
    // Of its two ways to say it, the server names the room in one only.
    if (!roomId) return changeEntry(chatId, take);
    outdate(roomId);
    byRoom.tell(roomId, take);
  },
  [APP_EVENTS.CHAT_PIN_TOGGLED]: (pin?: { chatId?: string; state?: number; pinned?: number }) =>
    setPin(pin?.chatId, pin?.state ? pin.pinned : undefined),
  [APP_EVENTS.SWAP_SELECTED_CHATS](swap?: { chatId?: string; pinChatId?: string; pinnedAt?: number }) {
    setPin(swap?.chatId, swap?.pinnedAt);
    setPin(swap?.pinChatId, undefined);
  },
  [APP_EVENTS.APP_CURRENT_CHAT]: (opened) =>
    opened instanceof ChatModel && opened.mayBeOutdated && refreshChat(opened.roomID ?? ''),
  [APP_EVENTS.MENTION_COUNT_UPDATE]: ({ chat: open, mentionCount }: { chat: ChatModel; mentionCount: number }) =>
    tellChats(open.roomID, (chat) => chat.set({ unreadMentionsCount: mentionCount })),
  [APP_EVENTS.MISSED_MESSAGE]: (count) => missedCounters.handleUpdateMissedMessageCounter(count),
  [APP_EVENTS.APP_BADGE_INFO_TYPE_CHANGED]: () => missedCounters.handleCountersUpdated(),
} satisfies Handlers<BusEvents>;

const SOCKET_EVENTS = {
  ...PEOPLE_EVENTS,
  [APP_EVENTS.GUESTS_DETECTED]: inRoom<ChatRoom>((roomID, report) => {
    outdate(roomID);
    byRoom.tell(roomID, (chat) => chat.handleGuestsDetected(report));
  }),
  [APP_EVENTS.CHAT_HISTORY_UPDATED]: (report: ChatAttributes = {}) =>
    changeEntry(report.chatId, (chat) => chat instanceof ChatModel && chat.handleChatDataChange(report)),
  [APP_EVENTS.APP_UPDATE_MISSED_COUNTERS]: (counters?: object) => missedCounters.handleUpdateCounters(counters),
  [APP_EVENTS.SOCKET_RECONNECT]: catchUpWithServer,
  [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: catchUpWithServer,
} satisfies Handlers<SocketChannel>;

function catchUpWithServer(): void {
  missedCounters.fetch();
  tellLists((list) => void list.catchUp());
  // Wherever it stands: only messages bring a chat into the pages that the list merges, and its rights may have changed.
  const openRoomID = appStateManager.getCurrentChatID();
  if (openRoomID) refreshChat(openRoomID);
}

function refreshWaitingRooms(): void {
  for (const roomID of roomsAwaitingNetwork) refreshChat(roomID);
  roomsAwaitingNetwork.clear();
}

function endAll(): void {
  tellLists((list) => list.release());
  for (const chat of byRoom.all()) chat.end();
  missedCounters.release();
  roomsAwaitingNetwork.clear();
}

/** The one subscriber for all chats, of the list and of the call history. Answers the way to stop. */
export function followChats(): () => void {
  window.addEventListener('online', refreshWaitingRooms);
  const stops = [
    () => window.removeEventListener('online', refreshWaitingRooms),
    route(eventBus, BUS_EVENTS),
    route(channel('socket-channel'), SOCKET_EVENTS),
    loginUserManager.onSessionEnd(endAll),
    endAll,
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
