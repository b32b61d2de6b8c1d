import _ from 'underscore';
import { LivingRecords } from '../living';
import { changedUserFields, type UserChangedEvent } from '../users';
import type { MessageUser } from './wire/MessageRecord';

/** Messages, sender blocks and service messages, by the ids of the people whom they name. */
export const recordsByPerson = new LivingRecords<{ handleUserDataChange(change: UserChangedEvent): void }>();

export function applyUserChange<User extends MessageUser>(user: User | undefined, change: UserChangedEvent): User {
  return { ...user, ..._.omit(changedUserFields(change), 'position') } as User;
}
