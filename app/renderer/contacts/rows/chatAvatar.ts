import { findKey } from 'underscore';
import { config } from '../../core/config';
import { CHAT_TYPES, USER_MOOD_COLORS, USER_MOOD_TYPES } from '../../core/consts';
import { getPossibleUserStatus } from '../../core/helpers';
import type { AnyChat } from '../../records/chats';
import template from './chatAvatar.hbs';
import './contactsList.css';

const ICONS = new Map<unknown, string>([
  [CHAT_TYPES.PERSONAL, 'archive-avatar'],
  [CHAT_TYPES.SYSTEM, 'system-avatar'],
]);

/** The markup of a chat's picture, for a ".contact-icon". The default one lies beneath, and shows when it never comes. */
export function chatAvatar(chat: AnyChat): string {
  const path = chat.getChatAvatar();
  return template({
    icon: ICONS.get(chat.get('chatType')),
    address: path && `${config.APIEndpoint}/avatar/${path.split('/').map(encodeURIComponent).join('/')}`,
    isChannel: chat.isReadOnlyChatWithout(),
  });
}

/** The dot on a private chat's picture. Its colour is a reference, so that it follows a change of theme. */
export function presenceOf(chat: AnyChat): { text: string; color: string } | undefined {
  const status = chat.isPrivateChat() ? getPossibleUserStatus(chat.get('user')) : null;
  if (!status?.text) return undefined;
  const name = findKey(USER_MOOD_TYPES, (type) => type === status.type) as keyof typeof USER_MOOD_COLORS;
  return { text: status.text, color: `var(${USER_MOOD_COLORS[name] ?? USER_MOOD_COLORS.OTHER})` };
}
