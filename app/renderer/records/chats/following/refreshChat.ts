import { offlineManager } from '../../../connection/offline';
import { type RequestFailure, safePath, UNTIL_ANSWERED, webApiHolder } from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { listOfAnswer } from '../../living';
import { RoomService } from '../../rooms';
import { livingChats } from '../record/BaseChatModel';
import { ChatModel } from '../record/ChatModel';
import { logFailure, oneAtATime } from './oneAtATime';

export const roomsAwaitingNetwork = new Set<string>();

/** Tells the chat records of a room; those of the call history take no part in its messages. */
export function tellChats(roomID: unknown, deliver: (chat: ChatModel) => void): void {
  livingChats.byRoom.tell(roomID, (chat) => chat instanceof ChatModel && deliver(chat));
}

function hasChats(roomID: string): boolean {
  return livingChats.byRoom.find(roomID).some((chat) => chat instanceof ChatModel);
}

async function requestChat(roomID: string): Promise<unknown> {
  return webApiHolder.requireClient().request({ ...UNTIL_ANSWERED, url: safePath`/user/history/chat/${roomID}` });
}

/** Which of a room's records is open stays the page's business. */
export function takeAnswer(chat: ChatModel, answer: unknown): void {
  const { isActive, ...attributes } = chat.parse(answer);
  chat.set(attributes, { validate: true });
}

/**
 * A record that a screen has put together from a person does not know how far the user has read. Answers nothing when
 * there is nothing to wait for, and resolves however the request ends.
 */
export function learnReadingMark(chat: ChatModel): Promise<void> | undefined {
  if (chat.hasServerEntry || chat.has('lastReadMessageId') || offlineManager.showStatus) return undefined;
  return new Promise((resolve) => {
    chat.sync('read', chat, {
      success: (answer: unknown) => {
        if (listOfAnswer(answer).length > 0 && !chat.hasEnded) takeAnswer(chat, answer);
      },
      error: (failure: RequestFailure) => logFailure('A chat could not be fetched for its reading mark', failure),
      complete: resolve,
    });
  });
}

/** Whether an outage may have hidden that the chat went. Only the server's own empty list then means that it did. */
function isGone(roomID: string, answer: unknown): boolean {
  const { list } = asRecord(asRecord(answer).data);
  const isSuspected = livingChats.byRoom.find(roomID).some((chat) => chat instanceof ChatModel && chat.mayBeOutdated);
  return isSuspected && Array.isArray(list) && list.length === 0;
}

/** Fetches a room's entry again, once for all its records. While the page is offline it waits for the network. */
export const refreshChat = oneAtATime('A chat could not be fetched again', async (roomID, isOutdated) => {
  if (!hasChats(roomID)) return;
  if (offlineManager.showStatus) return roomsAwaitingNetwork.add(roomID);
  const answer = await requestChat(roomID);
  if (listOfAnswer(answer).length === 0) {
    if (!isOutdated() && isGone(roomID, answer)) eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID });
    return;
  }
  tellChats(roomID, (chat) => {
    if (!isOutdated() || !chat.hasServerEntry) takeAnswer(chat, answer);
  });
});

/**
 * Something has happened in the room: an answer that is on its way to one of its records may not know of it. `take` tells the
 * record once more, for until the chat has been fetched again.
 */
export function outdateAnswers(roomID: string, take?: (chat: ChatModel) => void): void {
  refreshChat.outdate(roomID);
  tellChats(roomID, (chat) => {
    const takeAgain = () => {
      take?.(chat);
      refreshChat(roomID);
    };
    if (chat.entryRequest?.hasEnded === false) chat.entryRequest.then(takeAgain, () => {});
  });
}

/** After an outage, for a chat that is missing where it should be: it leaves if the server has none. */
export function checkStillThere(roomID: string): void {
  tellChats(roomID, (chat) => {
    chat.mayBeOutdated = true;
  });
  refreshChat(roomID);
}

export const recountMentions = oneAtATime('The unread mentions could not be counted', async (roomID) => {
  const { list } = await RoomService.getUndreadMentionMessages(roomID);
  if (!Array.isArray(list)) return;
  const unreadMentionsCount = list.filter((message) => !message?.deletedForAll).length;
  tellChats(roomID, (chat) => chat.set({ unreadMentionsCount }));
});
