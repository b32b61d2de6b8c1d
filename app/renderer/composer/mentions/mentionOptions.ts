import { loginUserManager } from '../../connection/session';
import { ALL_USERS_MENTION, USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { UserFields } from '../../records/users';

export type MentionOption = Pick<UserFields, '_id' | 'name' | 'userid' | 'avatar' | 'type'>;

const PHONES: unknown[] = [USER_TYPES.PHONE, USER_TYPES.EXTERNAL_PHONE];

/** Everybody at once, then the members whose name or login holds the typed letters. Nobody is offered twice. */
export function prepareOptions(members: MentionOption[], filterText: string, mentionedIds: unknown[]): MentionOption[] {
  const everybody: MentionOption = { ...ALL_USERS_MENTION, name: localizationManager.get('all-entities') };
  const leftOut = new Set([loginUserManager.getUserId(), ...mentionedIds]);
  const matches = (text?: string) => text?.toLowerCase().includes(filterText);
  return [everybody, ...members].filter(
    ({ _id, type, name, userid }) => !leftOut.has(_id) && !PHONES.includes(type) && (matches(name) || matches(userid)),
  );
}
