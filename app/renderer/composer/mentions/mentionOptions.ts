import { loginUserManager } from '../../connection/session';
import { ALL_USERS_MENTION, USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { UserFields } from '../../records/users';

export type MentionOption = Pick<UserFields, '_id' | 'name' | 'userid' | 'avatar' | 'type'>;

const PHONES: unknown[] = [USER_TYPES.PHONE, USER_TYPES.EXTERNAL_PHONE];

/** In the language of the page, as the row reads: "All participants in the conversation", "all". */
const isWordOf = ({ name, userid }: MentionOption, typed: string) =>
  `${name} ${userid}`
    .toLowerCase()
    .split(/\s+/)
    .some((word) => word.startsWith(typed));

/**
 * The members whose name or login holds the typed letters, and everybody at once: first only as long as nothing is typed,
 * or the Enter that was meant for Vera would call the whole con-ver-sation. Nobody is offered twice.
 */
export function prepareOptions(members: MentionOption[], filterText: string, mentionedIds: unknown[]): MentionOption[] {
  const everybody: MentionOption = { ...ALL_USERS_MENTION, name: localizationManager.get('all-entities') };
  const leftOut = new Set([loginUserManager.getUserId(), ...mentionedIds]);
  const matches = (text?: string) => text?.toLowerCase().includes(filterText);
  const people = members.filter(
    ({ type, name, userid }) => !PHONES.includes(type) && (matches(name) || matches(userid)),
  );
  const offered = filterText
    ? [...people, ...(isWordOf(everybody, filterText) ? [everybody] : [])]
    : [everybody, ...people];
  return offered.filter(({ _id }) => !leftOut.has(_id));
}
