import type { ContextMenuItem } from '../../components/context-menu';
import { type ConfirmModalOptions, ConfirmModalView } from '../../components/popup';
import { userApiService } from '../../connection/rest';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CASES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { CHAT_PIN_STATE, type ChatModel, showDeletionFailure } from '../../records/chats';
import { RoomService } from '../../records/rooms';
import { chatsSidebarTranslations } from './chatsSidebarTranslations';

export interface Popup {
  open(): unknown;
  remove(): unknown;
}

export type ShowPopup = (popup: Popup) => void;

type Question = Pick<ConfirmModalOptions, 'title' | 'message'>;

const menuIcon = (iconType: string) => ({ iconType, iconNamespace: 'dropMenu' });

function openConfirmation(options: ConfirmModalOptions): void {
  const cancelBtn = chatsSidebarTranslations().t('close-chats-item');
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, { cancelBtn, ...options });
}

function cancelRequest(chat: ChatModel): void {
  const { t } = chatsSidebarTranslations();
  const kind = chat.get('room')?.readOnly ? 'channel' : 'group';
  const showSuccess = () =>
    openConfirmation({
      title: t('successfully-chats-item'),
      message: t(`request-cancel-modal-success-message-${kind}`),
    });
  const action = () => RoomService.cancelGroupAccessRequest(chat.get('chatId') ?? '', showSuccess, showDeletionFailure);
  openConfirmation({
    title: t(`request-cancel-modal-title-${kind}`),
    message: t(`request-cancel-modal-message-${kind}`, { chatName: chat.getChatInfo().title }),
    submits: [{ title: t('cancel-chats-item'), action, isDanger: true }],
  });
}

/** The one deletion that a chat offers, if any. Its row goes only when the server has agreed. */
function deletionOf(chat: ChatModel): { option: string; question: Question; action(): unknown } | undefined {
  const { t } = chatsSidebarTranslations();
  const clearHistory = () => userApiService.deletePersonalChat(chat.roomID ?? '', undefined, showDeletionFailure);
  if (chat.isPrivateChat()) {
    const question = { title: t('remove-chat-modal-title'), message: t('remove-chat-modal-message') };
    return { option: 'private-chat-delete', question, action: clearHistory };
  }
  if (chat.hasPersonalChat()) {
    const title = localizationManager.get('remove-favorites-modal-title');
    const message = localizationManager.get('remove-favorites-modal-message');
    return { option: 'favorites-delete', question: { title, message }, action: clearHistory };
  }
  if (!chat.hasAdmin()) return undefined;
  const named = (key: string) => getFormattedStrWithChatTypeCase(chat.get('isReadOnly'), key, CASES.ACCUSATIVE);
  const question = { title: named('remove-modal-title'), message: named('details-info-remove-message') };
  return { option: 'room-delete', question, action: () => chat.destroy() };
}

export function getContextMenuItems(chat: ChatModel, showPopup: ShowPopup): ContextMenuItem[] {
  const { t } = chatsSidebarTranslations();
  const { pinned, muted, waitingForJoinApprove: isWaiting, singleParticipant } = chat.getChatInfo();
  const deletion = deletionOf(chat);
  // An older server cannot say who would remain: leaving reads that off the members.
  if (chat.isRoomOrChannel() && !isWaiting) chat.getChatUsers();

  const items: (ContextMenuItem | false | null | undefined)[] = [
    {
      option: 'pin',
      title: t(pinned ? 'unpin-chats-item' : 'pin-chats-item'),
      icon: menuIcon(pinned ? 'unpin' : 'pin'),
      // The server names a chat by its entry, and has none of a chat that was never written into.
      isDisabled: !chat.hasServerEntry,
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
        action: () => eventBus.trigger(APP_EVENTS.OPEN_LEAVE_GROUP, chat),
      },
    deletion && {
      option: deletion.option,
      title: t('delete-chats-item'),
      icon: menuIcon('delete'),
      isDanger: true,
      action() {
        const submits = [{ title: t('yes-chats-item'), action: deletion.action, isDanger: true }];
        showPopup(new ConfirmModalView({ ...deletion.question, cancelBtn: t('cancel-chats-item'), submits }));
      },
    },
    isWaiting && {
      option: 'cancel-request',
      title: t('cancel-request-chats-item'),
      icon: { iconType: 'clear', iconNamespace: 'actions' },
      isDanger: true,
      action: () => cancelRequest(chat),
    },
  ];
  return items.filter((item) => !!item);
}
