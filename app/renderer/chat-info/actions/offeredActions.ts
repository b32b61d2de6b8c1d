/*
 * Works out which actions a user gets for a chat, as plain data without any drawing. The kind of
 * chat is tested first: rooms go on to roomActions, where the user's role and type decide, while
 * personal and private chats have fixed lists, and other kinds get an empty one. Everything is
 * computed from the current state, so a caller has to ask again after a change.
 */
import { loginUserManager } from '../../connection/session';
import { CASES, USER_TYPES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { AnyChat } from '../../records/chats';

interface ActionEntry {
  /**
   * Identity of the entry: the list is rebuilt when the sequence of names changes.
   */
  name: string;
  /**
   * Class by which the click handler is found; by default the name with 'js-' before it.
   */
  hook: string;
  icon: string;
  title: string;
  count?: number;
  isDanger?: boolean;
  /**
   * Keeps the entry's place in the list while it is not shown.
   */
  isHidden?: boolean;
}

/**
 * The extras are spread last, so they can replace the default hook.
 */
const entry = (name: string, icon: string, title: string, more?: Partial<ActionEntry>): ActionEntry => ({
  name,
  hook: `js-${name}`,
  icon,
  title,
  ...more,
});

const deletion = (name: string, title: string, more?: Partial<ActionEntry>) =>
  entry(name, 'room-delete', title, { isDanger: true, ...more });

function roomActions(chat: AnyChat, requestsCount?: number): ActionEntry[] {
  const say = (key: string, form: number) => getFormattedStrWithChatTypeCase(chat.isReadOnlyChatWithout(), key, form);
  const userType = loginUserManager.getUserType();
  const isAdmin = chat.hasAdmin();
  // An admin who is an external or phone user does not get the managing entries.
  const manages = isAdmin && userType !== USER_TYPES.EXTERNAL && userType !== USER_TYPES.PHONE;
  const count = chat.getUsersCount();
  // Conditions that fail leave false or undefined in the array, and the filter drops them. A
  // managing admin who is the room's one participant (count 1) can delete it but not leave it;
  // with 2 participants both are offered.
  return [
    entry('group-members', 'group-members', say('chat-members', CASES.GENITIVE), { count }),
    isAdmin &&
      entry('group-access-requests', 'access-requests', localizationManager.get('access-requests'), {
        hook: 'js-access-requests',
        count: requestsCount,
        isHidden: !chat.isWaitingRoomAvailable(),
      }),
    manages && entry('room-edit', 'settings', say('setting', CASES.GENITIVE)),
    (!isAdmin || (manages && count !== 1)) &&
      entry('room-leave', 'room-leave', say('leave-chat', CASES.ACCUSATIVE), { isDanger: true }),
    manages && deletion('room-delete', say('remove-chat', CASES.ACCUSATIVE)),
  ].filter((offered) => !!offered);
}

/** What this user can do with the chat as it is now, in the order of the list. */
export function offeredActions(chat: AnyChat, requestsCount?: number): ActionEntry[] {
  const say = (key: string) => localizationManager.get(key);
  if (chat.isRoomOrChannel()) return roomActions(chat, requestsCount);
  if (chat.hasPersonalChat())
    return [deletion('delete-personal-chat', say('clear'), { hook: 'js-personal-chat-delete' })];
  if (!chat.isPrivateChat()) return [];
  return [
    entry('shared-chats', 'shared-chats', say('general-chats')),
    entry('share-contact', 'share-contact', say('share-contact')),
    deletion('delete-private-chat', say('delete'), {
      hook: 'js-private-chat-delete',
      isHidden: !chat.get('lastMessage'),
    }),
  ];
}
