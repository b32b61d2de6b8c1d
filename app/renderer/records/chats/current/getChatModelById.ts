import { isEmpty } from 'underscore';
import { APP_EVENTS, channel } from '../../../core/bus';
import { livingChats } from '../record/BaseChatModel';
import { ChatModel } from '../record/ChatModel';

interface ChatQuestion {
  roomID: string;
  /** `fetched` is the caller's to release. It is null when the list held the chat: `hold` that one to keep it. */
  success?(fetched: ChatModel | null, chat: ChatModel): void;
  error?(chat: ChatModel): void;
}

/** The record that the chat list has of this room: open that one, never a copy of it. */
export function findListedChat(roomID: string): ChatModel | null {
  try {
    return channel('chats-channel').request(APP_EVENTS.IS_CHAT_DOWNLOADED)?.(roomID) ?? null;
  } catch {
    // A list that is being taken down can't answer; the server can.
    return null;
  }
}

/** Those of which this page knows a draft, be they open or not. */
export function draftedChats(): ChatModel[] {
  return livingChats.byRoom
    .all()
    .filter((chat): chat is ChatModel => chat instanceof ChatModel && !isEmpty(chat.get('draftMessage')));
}

export function getChatModelById({ roomID, success, error }: ChatQuestion): void {
  const listed = findListedChat(roomID);
  if (listed) {
    success?.(null, listed);
    return;
  }
  const chat = new ChatModel({ roomID });
  chat.fetch({
    success: () => (success ? success(chat, chat) : chat.release()),
    error() {
      chat.release();
      error?.(chat);
    },
  });
}
