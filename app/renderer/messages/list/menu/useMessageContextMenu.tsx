/*
 * Opens the context menu of a message at a point of the page. On each call it takes the current
 * features, user and drawer state, has menuEntriesOf choose the ids, and joins to each its icon,
 * label and action. The actions come from hooks gathered beforehand in useActions; small wrappers
 * hand them the record they expect, or close the drawer of pinned messages first.
 */
import { useEvent } from '../../../components/islands';
import { type MenuEntry, type MenuSubview, openMenu } from '../../../components/kit/context-menu';
import { loginUserManager } from '../../../connection/session';
import { AvailabilityFeaturesStore } from '../../../connection/system';
import { CHAT_TYPES } from '../../../core/consts';
import * as actions from '../../../message-actions';
import { ReactionsList } from '../../../reactions';
import { ActiveChatStore, useActiveChatContext } from '../../../records/chats';
import type { LocalUserMessage, MessageRecord } from '../../../records/messages';
import { MENU_ICONS, type MenuEntryId, menuEntriesOf, menuTexts } from './menuEntries';

type Action = (message: LocalUserMessage) => void;

const onRecord =
  (act: (record: MessageRecord) => void): Action =>
  (message) =>
    act(message.originMessage);

/** What happens in the history or in the composer must not stay hidden behind the drawer. */
const inTheChat =
  (act: Action): Action =>
  (message) => {
    // Read at the click, since the drawer may have changed after the menu opened. The store offers
    // a toggle, which would open a closed drawer, hence the check.
    const { isPinnedMessagesDrawerOpen, togglePinnedMessageDrawer } = ActiveChatStore.getState();
    if (isPinnedMessagesDrawerOpen) togglePinnedMessageDrawer();
    act(message);
  };

/**
 * These are hooks, so all of them run at each render, whichever entries the menu will show. They
 * cannot move into the click handlers.
 */
function useActions(): Record<MenuEntryId, Action> {
  const pin = actions.useMessagePin();
  const unpin = actions.useMessageUnpin();
  const { goToMessageInChat } = actions.useMessageGoTo();
  const goTo = inTheChat(({ _id }) => goToMessageInChat(_id));
  return {
    'go-to-message': goTo,
    'add-to-favorites': onRecord(actions.useMessageAddToFavourites()),
    reply: inTheChat(onRecord(actions.useMessageReply())),
    forward: inTheChat(onRecord(actions.useMessageForward())),
    pin: ({ _id, created }) => pin({ id: _id, created }),
    // A message pinned just for oneself has no pinnedForAll, which gives false here.
    unpin: ({ _id, originMessage }) => unpin({ id: _id, isPinnedForAll: Boolean(originMessage.pinnedForAll) }),
    copy: onRecord(actions.useMessageCopyText()),
    edit: inTheChat(onRecord(actions.useMessageEdit())),
    download: onRecord(actions.useMessageDownloadFile()),
    // Only the history has a selection.
    select: goTo,
    repeat: onRecord(actions.useMessageRepeat()),
    delete: onRecord(actions.useMessageDelete()),
  };
}

function reactionPicker({ _id, reactions }: LocalUserMessage): MenuSubview {
  // Reactions may be absent; the picker then gets an empty list of own ones.
  const mine = (reactions ?? []).filter(({ myReaction }) => myReaction).map(({ id }) => id);
  return (onOpen, onReactionClick) => (
    <ReactionsList messageId={_id} myReactionsIds={mine} onOpen={onOpen} onReactionClick={onReactionClick} />
  );
}

export function useMessageContextMenu() {
  const { chat } = useActiveChatContext();
  const { t } = menuTexts();
  const actionOf = useActions();

  const openMessageContextMenu = useEvent((x: number, y: number, message: LocalUserMessage) => {
    const { isPinMessageAvailable, isReactionsAvailable } = AvailabilityFeaturesStore.getState().featuresAvailability;
    const user = { _id: loginUserManager.getUserId(), type: loginUserManager.getUserType() };
    const isDrawerOpen = ActiveChatStore.getState().isPinnedMessagesDrawerOpen;
    const items = menuEntriesOf(message, { chat, user, isDrawerOpen, isPinMessageAvailable }).map((id): MenuEntry => {
      const EntryIcon = MENU_ICONS[id];
      const icon = (className?: string) => <EntryIcon className={className} />;
      return { id, label: t(id), icon, onClick: () => actionOf[id](message), isDanger: id === 'delete' };
    });
    // The room's setting counts in chats of type ROOM alone. There, allowReactions of 0 or none at
    // all hides the picker; other chat types need just the feature.
    const canReact = isReactionsAvailable && (chat.chatType !== CHAT_TYPES.ROOM || chat.room?.allowReactions);
    // Without entries no menu opens, not even for reactions. That happens to a plain reader of a
    // read-only safe chat while the drawer is open: nothing may be taken out, written or selected.
    if (items.length > 0) openMenu({ x, y, items, subview: canReact ? reactionPicker(message) : null });
  });

  return { openMessageContextMenu };
}
