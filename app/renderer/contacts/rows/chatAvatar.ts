import { findKey } from 'underscore';
import { CHAT_TYPES, USER_MOOD_COLORS, USER_MOOD_TYPES } from '../../core/consts';
import { avatarAddress, getPossibleUserStatus, type UserPresence } from '../../core/helpers';
import type { AnyChat } from '../../records/chats';
import template from './chatAvatar.hbs';
import './contactsList.css';
import './sidebar.css';

const ICONS = new Map<unknown, string>([
  [CHAT_TYPES.PERSONAL, 'archive-avatar'],
  [CHAT_TYPES.SYSTEM, 'system-avatar'],
]);

/** The markup of a chat's picture, for a ".contact-icon". The default one lies beneath, and shows when it never comes. */
export function chatAvatar(chat: AnyChat): string {
  const icon = ICONS.get(chat.get('chatType'));
  return icon ? template({ icon }) : pictureAvatar(chat.getChatAvatar(), chat.isReadOnlyChatWithout());
}

/** `path` lies below the server's avatar address. */
export function pictureAvatar(path: string | null | undefined, isChannel: boolean): string {
  return template({ address: path && avatarAddress(String(path)), isChannel });
}

const shownAvatars = new WeakMap<Element, string>();

/** Leaves a picture that is still right in its place, where a new element would flicker. */
export function showChatAvatar(holder: Element, chat: AnyChat): void {
  const markup = chatAvatar(chat);
  if (shownAvatars.get(holder) !== markup) holder.innerHTML = markup;
  shownAvatars.set(holder, markup);
}

export function presenceOf(chat: AnyChat): ReturnType<typeof presenceOfUser> {
  return chat.isPrivateChat() ? presenceOfUser(chat.get('user')) : undefined;
}

/** The dot on a person's picture. Its colour is a reference, so that it follows a change of theme. */
export function presenceOfUser(user: UserPresence | null | undefined): { text: string; color: string } | undefined {
  const status = getPossibleUserStatus(user);
  if (!status?.text) return undefined;
  const name = findKey(USER_MOOD_TYPES, (type) => type === status.type) as keyof typeof USER_MOOD_COLORS;
  return { text: status.text, color: `var(${USER_MOOD_COLORS[name] ?? USER_MOOD_COLORS.OTHER})` };
}
