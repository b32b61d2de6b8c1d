import { isInField, leaveField } from '../../components/focus';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { PAGE_NAMES } from '../../core/consts';
import { navigate } from '../../core/navigation';
import type { ChatModel } from '../chats';
import { listOfAnswer } from '../living';
import type { CallHistoryChatModel } from './CallHistoryChatModel';

interface Outcomes {
  /** The chat is the current one by now, and its page is about to open it. */
  onOpened?(chat: ChatModel): void;
  /** For those who need its messages. Without it a chat opens that nobody has written into yet. */
  onMissing?(): void;
}

const shownChat = () => channel('chats-channel').request(APP_EVENTS.CHAT_MODEL);

/** Leaves the calls page for the chat itself, unless the user has gone elsewhere, or on to write, before the server answers. */
export function goToChat(callChat: CallHistoryChatModel, { onOpened, onMissing }: Outcomes = {}): void {
  const shown = shownChat();
  const chat = callChat.toChatModel();
  leaveField();
  chat.fetch({
    success(_chat, answer) {
      if (shownChat() !== shown || isInField()) return;
      const hasHistory = listOfAnswer(answer).length > 0;
      if (!hasHistory && onMissing) {
        onMissing();
        return;
      }
      chat.set({ data: undefined, isActive: true });
      appStateManager.updateCurrentChat(chat);
      channel('search-channel').request(APP_EVENTS.HEADER_SEARCH_FINISH);
      navigate(PAGE_NAMES.CHATS);
      onOpened?.(chat);
    },
    // As the current chat it lives on.
    complete: () => chat.release(),
  });
}
