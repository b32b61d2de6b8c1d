import { isInMessage, leaveChat } from '../../components/focus';
import { tell } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { ChatModel, findListedChat } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { showNotice } from './showNotice';

interface Outcomes {
  onOpening?(): void;
  /** The chat is gone, or the user is not in it. */
  onMissing(): void;
  onError(): void;
}

/** A slow answer opens nothing once the user has wished for another chat, or writes on in the open one. */
let wish: { stay(): void } | undefined;

/** Opens the listed chat, or else the one that the server names. Until its answer no letter reaches the chat that is open. */
export function openChatOfRoom(roomID: string, { onOpening, onMissing, onError }: Outcomes): void {
  const open = (chat: ChatModel) => {
    onOpening?.();
    channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
  };
  wish?.stay();
  wish = undefined;
  const listed = findListedChat(roomID);
  if (listed) {
    open(listed);
    return;
  }

  const chat = new ChatModel({ roomID });
  const openBefore = appStateManager.getCurrentChatID();
  const own = { stay: leaveChat() };
  const isStillWanted = () => wish === own && appStateManager.getCurrentChatID() === openBefore && !isInMessage();
  wish = own;
  // Whoever has opened another chat meanwhile may write there.
  appStateManager.state.once('change:chatID', own.stay);
  chat.fetch({
    success(_chat, answer) {
      own.stay();
      eventBus.trigger(APP_EVENTS.CONFERENCE_UPDATE, answer);
      if (!chat.hasServerEntry) onMissing();
      else if (isStillWanted()) open(chat);
      chat.release();
    },
    error() {
      own.stay();
      chat.release();
      onError();
    },
  });
}

/** From a saved copy to the message itself, in the chat where it was written. */
export function goToSourceMessage({ attributes }: MessageModel): void {
  const { forwardRoomID, forwardMessageId, userID, created } = attributes;
  if (!forwardRoomID) return;
  openChatOfRoom(forwardRoomID, {
    // Only now: left behind by a chat that never opens, the wish would misdirect the next one.
    onOpening: () =>
      appStateManager.setMessageToGo(forwardMessageId ? { _id: forwardMessageId, userID, created } : null),
    onMissing: () => showNotice('chat-has-been-deleted'),
    onError: () => tell('API-error', 'try-later'),
  });
}
