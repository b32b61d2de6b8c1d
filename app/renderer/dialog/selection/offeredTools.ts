import { loginUserManager } from '../../connection/session';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { ChatModel } from '../../records/chats';
import { isEditable, MESSAGE_TYPE, type MessageModel } from '../../records/messages';

interface SelectionTool {
  hook: string;
  icon: string;
  title: string;
  isDanger?: boolean;
}

function isUnshowable(message: MessageModel): boolean {
  const { isMessageNotValid, isMessageNotSupported } = message.toJSON();
  return Boolean(isMessageNotValid || isMessageNotSupported);
}

/** What the bar offers for a selection, and what the menu that stands in for it in a narrow dialog does. */
export function offeredTools(messages: MessageModel[], chat: ChatModel, isReadOnly: boolean) {
  const text = (key: string) => localizationManager.get(key);
  const tool = (isOffered: unknown, hook: string, icon: string, key: string): SelectionTool[] =>
    isOffered ? [{ hook, icon, title: text(`dialog-context-menu-${key}`) }] : [];
  const remove: SelectionTool[] = isReadOnly
    ? []
    : [{ hook: 'js-delete', icon: 'delete', title: text('delete'), isDanger: true }];
  if (messages.some(isUnshowable)) return { bar: [], remove, menu: remove };

  const count = messages.length;
  const single = count === 1 ? messages[0] : undefined;
  const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
  const isSafe = Boolean(chat.checkSafeChat());
  const canPassOn = !isSafe && !messages.some((message) => message.get('type') === MESSAGE_TYPE.NERLODOCUMENT);
  const areFiles = messages.every((message) => message.get('type') === MESSAGE_TYPE.FILE);
  const hasPins = compareAvailabilityFeatures(MIN_SERVER_VERSION.PIN_MESSAGE);
  const canPin = single && hasPins && !isGuest && !isReadOnly && single.get('type') !== MESSAGE_TYPE.STICKER;
  const canEdit = single && !isReadOnly && single.getIsMine() && isEditable(single.attributes);
  const isPinned = single?.get('pinnedForAll') || single?.get('pinnedForSelf');

  const goTo = tool(single?.get('forwardRoomID'), 'js-go-to-message', 'go-to-message', 'go-to-message');
  const download = (title: string): SelectionTool[] =>
    areFiles ? [{ hook: 'js-download', icon: 'download', title }] : [];
  const pin = isPinned
    ? tool(canPin, 'js-unpin-message', 'unpin', 'unpin')
    : tool(canPin, 'js-pin-message', 'pin', 'pin');
  const rest = [
    ...tool(
      canPassOn && !isGuest && !chat.hasPersonalChat(),
      'js-personal-chat',
      'archive-message',
      'add-to-favorites',
    ),
    ...tool(single && !isReadOnly, 'js-reply', 'reply', 'reply'),
    ...tool(canPassOn, 'js-forward', 'forward', 'forward'),
    ...tool(!isSafe, 'js-copy', 'copy', 'copy'),
    ...tool(canEdit, 'js-edit', 'edit', 'edit'),
  ];
  const files = `${count} ${localizationManager.getPluralisation('file-plural', count)}`;
  return {
    bar: [...goTo, ...download(`${text('download')} ${files}`), ...pin, ...rest],
    remove,
    menu: [...goTo, ...(isSafe ? [] : download(text('download'))), ...rest, ...remove],
  };
}
