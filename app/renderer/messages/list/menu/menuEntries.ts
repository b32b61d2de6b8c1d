/*
 * Decides which entries the menu of a message has, and in what order, from the message and a
 * snapshot of the chat, the user and the page. It reads no store and changes nothing, so the same
 * input gives the same menu. Texts, icons and the table of conditions share their keys: the id
 * that comes out here finds its label, icon and action elsewhere.
 */
import { Icon } from '../../../components/kit/icons';
import { CHAT_TYPES, USER_TYPES, userStatus } from '../../../core/consts';
import { createI18nModule } from '../../../core/i18n';
import type { ComponentChat } from '../../../records/chats';
import { isEditable, LOCAL_MESSAGE_TYPES, type LocalUserMessage } from '../../../records/messages';

export const menuTexts = createI18nModule({
  'go-to-message': { ru: 'Перейти к сообщению', en: 'Go to source message' },
  'add-to-favorites': { ru: 'В избранное', en: 'Add to Saved Messages' },
  reply: { ru: 'Ответить', en: 'Reply' },
  forward: { ru: 'Переслать', en: 'Forward' },
  pin: { ru: 'Закрепить', en: 'Pin' },
  unpin: { ru: 'Открепить', en: 'Unpin' },
  copy: { ru: 'Копировать', en: 'Copy' },
  edit: { ru: 'Редактировать', en: 'Edit' },
  download: { ru: 'Скачать', en: 'Download' },
  select: { ru: 'Выбрать', en: 'Select' },
  repeat: { ru: 'Повторить', en: 'Try again' },
  delete: { ru: 'Удалить', en: 'Delete' },
});

export const MENU_ICONS = {
  'go-to-message': Icon.GoToMessage,
  'add-to-favorites': Icon.Bookmark,
  reply: Icon.Reply,
  forward: Icon.Forward,
  pin: Icon.Pin,
  unpin: Icon.Unpin,
  copy: Icon.Copy,
  edit: Icon.Edit,
  download: Icon.Download,
  select: Icon.Success,
  repeat: Icon.ErrorTriangle,
  delete: Icon.Dumpster,
};

/**
 * Taken from the icons, so a new icon makes the table in menuEntriesOf fail to compile until it
 * has a condition for that id.
 */
export type MenuEntryId = keyof typeof MENU_ICONS;

export interface MenuSituation {
  chat: ComponentChat;
  user: { _id: string | null; type: number };
  isDrawerOpen: boolean;
  isPinMessageAvailable: boolean;
}

const { IMAGE, VIDEO, AUDIO, FILE, NERLODOCUMENT } = LOCAL_MESSAGE_TYPES;
/**
 * Typed as unknown so that includes accepts every local type, not just these four.
 */
const MEDIA_KINDS: unknown[] = [IMAGE, VIDEO, AUDIO, FILE];

/** In the order of the menu. A list has fewer entries than the dialog, and simpler rules for them. */
export function menuEntriesOf(message: LocalUserMessage, situation: MenuSituation): MenuEntryId[] {
  const { chat, user, isDrawerOpen, isPinMessageAvailable } = situation;
  const { isUploading, isFailed, isPinned } = message.messageStatus;
  // A message still uploading or failed loses all entries but delete, and repeat if it failed.
  const isSound = !isUploading && !isFailed;
  const isDocument = message.localType === NERLODOCUMENT;
  const isForward = Boolean(message.messageForwarded);

  const isGuest = user.type === USER_TYPES.EXTERNAL;
  const isPersonal = chat.chatType === CHAT_TYPES.PERSONAL;
  // userStatus is a set of bits. With readOnly 1, a status of 3 contains the admin bit and may
  // write; a missing status counts as 0 and may not. A chat without a room has no such limit.
  const canWrite = !chat.room?.readOnly || Boolean((chat.room.userStatus ?? 0) & userStatus.admin);
  const canTakeOut = isSound && !chat.room?.safeChat;
  const canPin = isSound && canWrite && !isGuest && isPinMessageAvailable;

  const shown: Record<MenuEntryId, boolean> = {
    'go-to-message': canTakeOut && isPersonal && isForward,
    'add-to-favorites': canTakeOut && !isPersonal && !isDocument && !isGuest,
    reply: isSound && canWrite,
    forward: canTakeOut && !isDocument,
    pin: canPin && !isPinned,
    unpin: canPin && isPinned,
    copy: canTakeOut,
    edit: isSound && canWrite && user._id === message.userID && isEditable(message.originMessage),
    download: canTakeOut && MEDIA_KINDS.includes(message.localType),
    select: isSound && !isDrawerOpen,
    repeat: isFailed,
    delete: canWrite,
  };
  // Object.keys keeps the order in which the table is written, so moving a line there moves the
  // entry in the menu.
  return (Object.keys(shown) as MenuEntryId[]).filter((id) => shown[id]);
}
