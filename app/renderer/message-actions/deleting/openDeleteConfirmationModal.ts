/*
 * Asks whether to delete one message or several and carries out the answer. The chat and the
 * messages' authorship decide which answers are offered and how the text is worded. Once an answer
 * is chosen, unsent messages are removed through the event bus alone, the ids of the others go to
 * the server in one socket event, and onDeleted is called last. Without an answer nothing happens.
 */
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { ask } from '../../core/alerts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { untilChatCloses, untilDemotion, untilMessagesGo } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { isUnsent } from '../unsent/isUnsent';

type Selection = readonly MessageModel[] | { models: readonly MessageModel[] };

const words = (key: string) => localizationManager.get(key);

function listOf(message?: MessageModel | null, selection?: Selection | null): MessageModel[] {
  // A selection, even an empty one, takes precedence over the single message. The copy keeps the
  // list steady if the selection changes while the question is open.
  if (selection) return [...('models' in selection ? selection.models : selection)];
  return message ? [message] : [];
}

/** What is unsent is decided at the answer: an echo may have come while the question stood. */
function deleteMessages(messages: MessageModel[], delForAll: boolean): void {
  const messageID = messages.filter((message) => !isUnsent(message)).map(({ id }) => id);
  for (const { id, attributes } of messages.filter(isUnsent)) {
    if (attributes.isFileUploading) eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_PAUSE);
    eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: id, roomID: attributes.roomID });
  }
  if (messageID.length === 0) return;
  socketIOManager.emit('deleteMessage', { messageID, userID: loginUserManager.getUserId(), delForAll });
}

/** Asks before deleting one message, or a selection, of the open chat. The question goes with them. */
export async function openDeleteConfirmationModal(
  message?: MessageModel | null,
  selection?: Selection | null,
  onDeleted?: () => void,
): Promise<void> {
  const messages = listOf(message, selection);
  // Not the app state's current chat: beside the calls that is still the one of another section.
  const chat = channel('chats-channel').request(APP_EVENTS.CHAT_MODEL);
  const isChannel = Boolean(chat?.isReadOnlyChatWithout());
  const areMine = messages.every((each) => each.getIsMine());
  const offersEveryone =
    (chat?.hasAdmin() || areMine) && !isChannel && !message?.get('isFailed') && !chat?.hasPersonalChat();
  const outcome = offersEveryone
    ? `delete-message-modal-message-${areMine ? 'mine' : 'others'}`
    : 'delete-message-modal-message';
  const choice = (titleKey: string, delForAll: boolean) => ({
    title: words(titleKey),
    isDanger: true,
    value: { delForAll },
  });

  // In a channel the plain yes already sends delForAll as true, which is why no second answer is
  // offered there. The ids go to untilMessagesGo as a function, since an arriving echo can change
  // them meanwhile.
  const chosen = await ask({
    title: words(messages.length > 1 ? 'delete-message-modal-title-plural' : 'delete-message-modal-title'),
    message: words(outcome),
    answers: [choice('yes', isChannel), ...(offersEveryone ? [choice('yes-everyone', true)] : [])],
    until: [
      untilChatCloses(chat),
      ...(chat ? [untilDemotion(chat)] : []),
      untilMessagesGo(() => messages.map(({ id }) => id)),
    ],
  });
  if (!chosen) return;
  deleteMessages(messages, chosen.delForAll);
  onDeleted?.();
}
