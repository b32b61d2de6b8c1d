import _ from 'underscore';
import { LivingRecords } from '../living';
import { changedUserFields, type UserChangedEvent } from '../users';
import type { MessageUser } from './wire/MessageRecord';

/** Of people, messages show nothing else. */
const SHOWN_FIELDS = ['name', 'color', 'isDeleted', 'type', 'avatar'] as const;

/** What messages show of a person who has changed. `user` holds only that. */
export interface ShownChange {
  _id?: string;
  user: MessageUser;
}

/** Messages, sender blocks and service messages, by the ids of the people whom they name. */
export const recordsByPerson = new LivingRecords<{ handleUserDataChange(change: ShownChange): void }>();

/** Nothing, where no message shows any of it: a status, for one, or a phone number. */
export function shownChange(change: UserChangedEvent): ShownChange | undefined {
  const user = _.pick(changedUserFields(change), ...SHOWN_FIELDS) as MessageUser;
  return _.isEmpty(user) ? undefined : { _id: change._id, user };
}
