import { USER_MOOD_TYPES } from '../../core/consts';
import { getPossibleUserStatus } from '../../core/helpers';
import type { ChatModel } from '../../records/chats';
import { workplaceOf } from '../../records/users';
import { chatAvatar, presenceOf } from './chatAvatar';
import template from './contactRow.hbs';

/** The line of presence says these already. */
const WITHOUT_CHIP: unknown[] = [USER_MOOD_TYPES.ONLINE, USER_MOOD_TYPES.IN_CALL];

interface Lines {
  description: string;
  searchStr?: string;
  /** Why a search has found the person; it takes the description's place. */
  preview?: { label?: string; value: string };
}

/** The markup of a person in the contacts, listed or found. */
export function contactRow(chat: ChatModel, lines: Lines): string {
  const user = chat.get('user');
  const status = presenceOf(chat);
  const chip = !WITHOUT_CHIP.includes(getPossibleUserStatus(user)?.type) && status?.text.trim();
  return template({
    ...lines,
    name: user?.name,
    place: workplaceOf(user ?? {}),
    avatar: chatAvatar(chat),
    status,
    chip,
  });
}
