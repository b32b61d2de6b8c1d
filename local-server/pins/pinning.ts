/*
 * Carries out a user's wishes to pin and unpin messages. The checks come first: the messages must
 * be visible to the user, who must be no guest and be allowed to write in the chat. Only then do
 * the stored pins change, and the online readers hear what changed in their own lists. Unpinning
 * compares the lists before and after the change, so it passes the change on as a function.
 */
import { writableChat } from '../chats/Chat';
import { onlineReaders } from '../chats/entries';
import { forbidden, found, invalid, type ServerState, USER_TYPE, type User } from '../core';
import { SERVICE_ACTION } from '../messages/content';
import { canSee, visibleMessage } from '../messages/Message';
import { postServiceMessage } from '../messages/posting';
import { pinnedMessages } from './lists';
import { dropPins, EVERYBODY, findPin, storePin } from './stored';
import { announceLostPins, lostPins } from './unpinning';

interface PinWish {
  ids: string[];
  pinForAll: boolean;
  notifyOthers: boolean;
}

function chatToPinIn(state: ServerState, me: User, roomID: string) {
  if (me.type !== USER_TYPE.inner) throw forbidden('Guests pin nothing');
  return writableChat(state, me, roomID);
}

/** Pinning what is pinned already changes nothing and tells nobody. */
export function pinMessages(state: ServerState, me: User, { ids, pinForAll, notifyOthers }: PinWish): void {
  const messages = [...new Set(ids)].map((id) => visibleMessage(state, me._id, id));
  const { roomID } = found(messages[0], 'Message');
  const chat = chatToPinIn(state, me, roomID);
  // One bad message refuses the whole wish, before anything is stored.
  if (messages.some((message) => message.roomID !== roomID || message.content.serviceMessage)) {
    throw invalid('Only written messages of one chat can be pinned');
  }

  const owner = pinForAll ? EVERYBODY : me._id;
  // For EVERYBODY only a pin for all counts as already there, so a user's own pin can be widened
  // to all. For a single user a pin for all counts too, so no private pin is added beside it.
  const fresh = messages.filter(({ id }) => !findPin(state, id, owner));
  for (const message of fresh) storePin(state, message, owner);
  for (const { userId } of onlineReaders(state, roomID)) {
    // A private pin is told to its owner alone. A pin for all is filtered for each reader, who may
    // not see every message.
    const shown = fresh.filter((message) => (pinForAll || userId === me._id) && canSee(state, userId, message));
    const event = { chatId: roomID, ids: shown.map(({ id }) => id), pinnedForAll: Number(pinForAll) };
    if (shown.length > 0) state.sendTo(userId, 'messagesPinned', event);
  }

  if (!pinForAll || !notifyOthers || fresh.length === 0) return;
  const actionType = fresh.length > 1 ? SERVICE_ACTION.pinnedSeveral : SERVICE_ACTION.pinned;
  postServiceMessage(state, chat, me._id, { actionType, pinnedIds: fresh.map(({ id }) => id) });
}

function dropPinSeenBy(state: ServerState, userId: string, messageId: string): void {
  // This finds the user's own pin or the one for all. Dropping it by the owner it was stored under
  // means that a pin for all goes for everybody.
  const pin = findPin(state, messageId, userId);
  if (pin) dropPins(state, messageId, pin.userId);
}

export function unpinMessage(state: ServerState, me: User, messageId: string): void {
  const { roomID } = visibleMessage(state, me._id, messageId);
  chatToPinIn(state, me, roomID);
  announceLostPins(state, roomID, () => dropPinSeenBy(state, me._id, messageId));
}

/** Others keep what they have pinned for themselves, and hear only which pins have gone. */
export function unpinAllMessages(state: ServerState, me: User, chatId: string): void {
  chatToPinIn(state, me, chatId);
  const losses = lostPins(state, chatId, () => {
    for (const { id } of pinnedMessages(state, me._id, chatId)) dropPinSeenBy(state, me._id, id);
  });
  for (const { userId, ids, isNoneLeft } of losses) {
    if (isNoneLeft) state.sendTo(userId, 'unpinnedAllMessages', { chatId });
    else state.sendTo(userId, 'messagesUnpinned', { chatId, ids });
  }
}
