/*
 * Builds the context menu of a message bubble and opens it at the pointer. `openMessageMenu` first
 * asks `availableOptions` which options hold for the message, then builds the whole list of
 * candidate items and has it filtered by their `option`. The same `MessageActions` object supplies
 * the model, the chat, the details shown and the callbacks that the items run. The reaction picker
 * is no item but a subview merged into the options of the menu model.
 */
import {
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  type ContextMenuItem,
  ContextMenuModel,
  pointerOf,
  SUBVIEW_POSITION,
} from '../../components/context-menu';
import { CHAT_TYPES } from '../../core/consts';
import { checkAvailabilityItemInContextMenu } from '../../core/helpers';
import { type DictionaryKey, localizationManager } from '../../core/i18n';
import { convertMenuItem, managementMenuItem } from '../../documents';
import { isUnsent } from '../../message-actions';
import { ReactionsSelect } from '../../reactions';
import type { MessageActions } from '../actions/MessageActions';
import { availableOptions, isUploading, type MenuOption } from './menuRules';

/**
 * `option` is the key that ties an item to its rule: the filter looks it up in the table from
 * `availableOptions`.
 */
type Item = ContextMenuItem & { option: MenuOption; submenu?: Item[] };

/** `icon` is a name among the menus' own icons, or "name@namespace". */
function item(option: MenuOption, titleKey: DictionaryKey, icon: string, action?: () => unknown): Item {
  // The defaults fill in whatever the split leaves out. "reply" gives the icon `reply` in
  // `dropMenu`, while "message-failed@chatDetails" gives `message-failed` in `chatDetails`.
  const [iconType = '', iconNamespace = 'dropMenu'] = icon.split('@');
  return { option, title: localizationManager.get(titleKey), icon: { iconType, iconNamespace }, action } as Item;
}

function detailItem(actions: MessageActions): Item {
  const { description, seenBySomeone, isUserSingleInChat, isReactionExist } = actions.getMessageDetails();
  const isRoom = actions.chat.get('chatType') === CHAT_TYPES.ROOM;
  // A reaction proves that somebody has read the message only in a room. In another type of chat
  // with a reaction but neither of the other two flags, the item stays disabled and shows the
  // unread icon.
  const isSeen = seenBySomeone || isUserSingleInChat || (isReactionExist && isRoom);
  return {
    option: 'detail',
    title: description,
    icon: { iconType: isSeen ? 'read-message' : 'unread-message', iconNamespace: 'dropMenu' },
    action: () => actions.detailMessage(),
    isDisabled: !isSeen,
  };
}

function reactionPicker(actions: MessageActions) {
  const { model, addReaction, removeReaction } = actions;
  const { isSetReactionsAllowed } = actions.getReactionsAvailabilityFeatures();
  // The result is spread into the options of the menu model, so an empty object means a menu
  // without the picker.
  if (!isSetReactionsAllowed || isUnsent(model)) return {};
  // Both handlers travel detached from `actions`, so they have to work without being called as its
  // methods.
  const props = { model, onAddReaction: addReaction, onRemoveReaction: removeReaction };
  return { subviewPosition: SUBVIEW_POSITION.TOP, subview: { component: ReactionsSelect, props } };
}

/**
 * Builds the candidates without regard to availability, which the caller checks afterwards.
 * Deleting keeps the option `delete` during an upload too; only its title changes to
 * `upload-cancel`, so one rule governs both wordings.
 */
function getContextMenuItems(actions: MessageActions): Item[] {
  return [
    convertMenuItem(actions.model, actions.chat),
    item('go-to-message', 'dialog-context-menu-go-to-message', 'go-to-message', () => actions.onGoToDesiredMessage()),
    item('archive', 'dialog-context-menu-add-to-favorites', 'archive-message', () => actions.personalMessage()),
    item('reply', 'dialog-context-menu-reply', 'reply', () => actions.replyMessage()),
    item('forward', 'dialog-context-menu-forward', 'forward', () => actions.forwardMessage()),
    item('pin', 'dialog-context-menu-pin', 'pin', () => actions.pinMessage()),
    item('unpin', 'dialog-context-menu-unpin', 'unpin', () => actions.unpinMessage()),
    item('copy', 'dialog-context-menu-copy', 'copy', () => actions.copyMessage()),
    item('edit', 'dialog-context-menu-edit', 'edit', () => actions.editMessage()),
    item('download', 'download', 'download', () => actions.downloadFile()),
    item('select', 'select', 'select', () => actions.selectMessage()),
    item('repeat', 'redo', 'message-failed@chatDetails', () => actions.repeatMessage()),
    {
      ...item('delete', isUploading(actions) ? 'upload-cancel' : 'delete', 'delete', () => actions.deleteMessage()),
      isDanger: true,
    },
    managementMenuItem(actions.model),
    detailItem(actions),
  ];
}

/** Opens nothing where nothing can be done. */
export function openMessageMenu(
  actions: MessageActions,
  $bubble: JQuery,
  event: Parameters<typeof pointerOf>[0],
): ContextMenuComponent | undefined {
  const available = availableOptions(actions);
  const items = checkAvailabilityItemInContextMenu(getContextMenuItems(actions), (option) => available[option]);
  // Leaving here, before the model and the component exist, means there is nothing to clean up
  // when no item remains.
  if (!items || items.length === 0) return undefined;

  const model = new ContextMenuModel({
    items,
    $targetEl: $bubble,
    ...pointerOf(event),
    width: CONTEXT_MENU_WIDTH.MIDDLE,
    ...reactionPicker(actions),
  });
  // The items were filtered once, for the chat as it stood at that moment. A later change of
  // status, read-only mode or secure mode therefore closes the menu instead of updating it.
  const menu = new ContextMenuComponent({ model });
  // In a channel it offers more to administrators, and a secure chat lets nothing out.
  menu.listenTo(actions.chat, 'change:room.userStatus change:room.readOnly change:room.safeChat', () => menu.remove());
  return menu.open();
}
