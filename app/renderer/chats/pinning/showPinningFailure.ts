/*
 * Answers a refused pin in one of two ways: the code for the limit opens the question which pinned
 * chat to give up, and other codes lead to an alert that quotes the code. Nothing happens if the
 * chat is not in the collection.
 */
import { RESPONSE_CODES } from '../../connection/codes';
import { tell } from '../../core/alerts';
import type { ChatsCollection } from '../../records/chats';
import type { ShowPopup } from '../row/chatMenu';
import { chatsSidebarTranslations } from '../row/chatsSidebarTranslations';
import { PinChatModalView } from './PinChatModalView';

/** The server has refused a pin: at its limit the user may give up another one. */
export function showPinningFailure(
  collection: ChatsCollection,
  { chatId, code }: { chatId?: string; code?: number } = {},
  showPopup: ShowPopup,
): void {
  // A missing `chatId` ends here as well, so a failure without details is passed over silently.
  const model = chatId && collection.find((chat) => chat.id === chatId);
  if (!model) return;
  if (code === RESPONSE_CODES.responsecodeFailedToPinChat) {
    // Filtering keeps the sequence of `order`, which the popup shows unchanged.
    showPopup(new PinChatModalView({ model, chats: collection.order.slice().filter((chat) => chat.get('pinned')) }));
    return;
  }
  const { t } = chatsSidebarTranslations();
  void tell({
    title: t('chat-pin-error-chats-item'),
    message: t('try-later-chats-item'),
    infoMessage: t('error-chats-item', { error: String(code) }),
    isAlert: true,
  });
}
