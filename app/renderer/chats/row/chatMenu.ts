/*
 * Builds the context menu of a chat and carries out what its items ask for. `getContextMenuItems`
 * reads the chat's state once and offers only the items that fit it; pinning, muting and leaving
 * act at once, while a deletion or the cancelling of a join request first goes through a question.
 * Which deletion fits, with its wording and its request, is settled by `deletionOf` before the
 * menu is shown, and `askToDelete` runs it after a yes.
 */
import type { ContextMenuItem } from '../../components/context-menu';
import type { Popup } from '../../components/popup';
import { userApiService } from '../../connection/rest';
import { socketIOManager } from '../../connection/socket';
import { ask, tell } from '../../core/alerts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CASES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { CHAT_PIN_STATE, type ChatModel, showDeletionFailure, untilChatGoes, untilDemotion } from '../../records/chats';
import { RoomService } from '../../records/rooms';
import { chatsSidebarTranslations } from './chatsSidebarTranslations';

export type ShowPopup = (popup: Popup) => void;

/**
 * Ties the wording of a deletion to its request, so that a single question function serves the
 * different kinds of chat. `run` is called only after the user has confirmed.
 */
interface DeletionOffer {
  option: string;
  question: { title: string; message: string };
  run(): unknown;
}

const menuIcon = (iconType: string) => ({ iconType, iconNamespace: 'dropMenu' });

async function cancelRequest(chat: ChatModel): Promise<void> {
  const { t } = chatsSidebarTranslations();
  // Picks the translation keys for the title, the question and the success message, so the three
  // agree on group or channel.
  const kind = chat.get('room')?.readOnly ? 'channel' : 'group';
  const cancelBtn = t('close-chats-item');
  const isSure = await ask({
    title: t(`request-cancel-modal-title-${kind}`),
    message: t(`request-cancel-modal-message-${kind}`, { chatName: chat.getChatInfo().title }),
    cancelBtn,
    answers: [{ title: t('cancel-chats-item'), isDanger: true }],
    until: [untilChatGoes(chat.roomID)],
  });
  // Backing out ends here, and no request is sent.
  if (!isSure) return;
  const [title, message] = [t('successfully-chats-item'), t(`request-cancel-modal-success-message-${kind}`)];
  const showSuccess = () => void tell({ title, message, cancelBtn });
  // Success is told only from the callback, after the server's answer. A failure takes the same
  // path as a failed deletion.
  void RoomService.cancelGroupAccessRequest(chat.get('chatId') ?? '', showSuccess, showDeletionFailure);
}

/** The one deletion that a chat offers, if any. Its row goes only when the server has agreed. */
function deletionOf(chat: ChatModel): DeletionOffer | undefined {
  const { t } = chatsSidebarTranslations();
  // Shared by private chats and the personal one, which differ only in their wording.
  const clearHistory = () => userApiService.deletePersonalChat(chat.roomID ?? '', undefined, showDeletionFailure);
  if (chat.isPrivateChat()) {
    const question = { title: t('remove-chat-modal-title'), message: t('remove-chat-modal-message') };
    return { option: 'private-chat-delete', question, run: clearHistory };
  }
  if (chat.hasPersonalChat()) {
    const title = localizationManager.get('remove-favorites-modal-title');
    const message = localizationManager.get('remove-favorites-modal-message');
    return { option: 'favorites-delete', question: { title, message }, run: clearHistory };
  }
  // Reached only by chats that are neither private nor personal. Without an admin's rights there
  // is no offer, and so no Delete item in the menu.
  if (!chat.hasAdmin()) return undefined;
  const named = (key: string) => getFormattedStrWithChatTypeCase(chat.get('isReadOnly'), key, CASES.ACCUSATIVE);
  const question = { title: named('remove-modal-title'), message: named('details-info-remove-message') };
  // Destroying the model is the request here; the other two kinds go through `clearHistory`.
  return { option: 'room-delete', question, run: () => chat.destroy() };
}

async function askToDelete(chat: ChatModel, { question, run }: DeletionOffer): Promise<void> {
  const { t } = chatsSidebarTranslations();
  // The question is tied to two events that would make it pointless: the chat goes, or the user
  // loses the role that allows the deletion.
  const isSure = await ask({
    ...question,
    subtitle: chat.getChatInfo().title,
    cancelBtn: t('cancel-chats-item'),
    answers: [{ title: t('yes-chats-item'), isDanger: true }],
    until: [untilChatGoes(chat.roomID), untilDemotion(chat)],
  });
  if (isSure) run();
}

/**
 * Reads the state at the moment of opening, and the actions keep these values. A menu opened on an
 * unpinned chat asks for a pin even if the chat has been pinned elsewhere since, so a menu should
 * be built anew each time it is shown.
 */
export function getContextMenuItems(chat: ChatModel): ContextMenuItem[] {
  const { t } = chatsSidebarTranslations();
  const { pinned, muted, waitingForJoinApprove: isWaiting, singleParticipant } = chat.getChatInfo();
  const deletion = deletionOf(chat);
  // An older server cannot say who would remain: leaving reads that off the members.
  if (chat.isRoomOrChannel() && !isWaiting) chat.getChatUsers();

  // The sequence here is the sequence in the menu, and an item that does not fit leaves a falsy
  // value in its place. For an admin alone in a group, Leave drops out and Pin, the notification
  // item and Delete remain.
  const items: (ContextMenuItem | false | null | undefined)[] = [
    {
      option: 'pin',
      title: t(pinned ? 'unpin-chats-item' : 'pin-chats-item'),
      icon: menuIcon(pinned ? 'unpin' : 'pin'),
      // The server names a chat by its entry, and has none of a chat that was never written into.
      isDisabled: !chat.hasServerEntry,
      // Sends the opposite of the state that the title was chosen from. The row moves later, with
      // the server's answer, and not from here.
      action: () =>
        socketIOManager.emit('pinned', { chatId: chat.id, state: CHAT_PIN_STATE[pinned ? 'UNPINNED' : 'PINNED'] }),
    },
    !chat.hasPersonalChat() &&
      !isWaiting && {
        option: 'notification',
        title: t(muted ? 'enable-notifications-chats-item' : 'disable-notifications-chats-item'),
        icon: menuIcon(muted ? 'enable' : 'disable'),
        action: () => chat.setMuted(!muted),
      },
    !singleParticipant &&
      !isWaiting && {
        option: 'leave',
        title: t(chat.get('isReadOnly') ? 'leave-chat-channel' : 'leave-chat-group'),
        icon: menuIcon('leave'),
        isDanger: true,
        // Leaving is only announced on the bus; nothing is sent to the server from here.
        action: () => eventBus.trigger(APP_EVENTS.OPEN_LEAVE_GROUP, chat),
      },
    deletion && {
      option: deletion.option,
      title: t('delete-chats-item'),
      icon: menuIcon('delete'),
      isDanger: true,
      // Uses the offer worked out at opening, so the question matches the item that was shown.
      action: () => void askToDelete(chat, deletion),
    },
    isWaiting && {
      option: 'cancel-request',
      title: t('cancel-request-chats-item'),
      icon: { iconType: 'clear', iconNamespace: 'actions' },
      isDanger: true,
      action: () => void cancelRequest(chat),
    },
  ];
  // Drops the places of the items that did not fit, so callers get a list without gaps.
  return items.filter((item) => !!item);
}
