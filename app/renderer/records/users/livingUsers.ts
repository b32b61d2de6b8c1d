import { asRecord, withSoundTexts } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { LivingRecords, route } from '../living';
import type { InCallEvent, PresenceEvent, UserChangedEvent, UserFields } from './records';

export interface UserFollower {
  handleUserStatusChange(event: PresenceEvent): void;
  handleUserInCallStatusChange(event: InCallEvent): void;
  handleUserDataChange(event: UserChangedEvent): void;
}

/** Every record that stands for a person, by that person's user id. */
export const livingUsers = new LivingRecords<UserFollower>();

/** An event tells what changed about a user; it never makes the record another user's. */
export function changedUserFields({ user }: UserChangedEvent): UserFields {
  const { _id, ...fields } = asRecord(user);
  return withSoundTexts(fields);
}

export function followUsers(): () => void {
  const stop = route(channel('socket-channel'), {
    [APP_EVENTS.ONLINE_STATUS]: (event: PresenceEvent) =>
      livingUsers.tell(event.userId, (user) => user.handleUserStatusChange(event)),
    [APP_EVENTS.IN_CALL_STATUS]: (event: InCallEvent) =>
      livingUsers.tell(event.userId, (user) => user.handleUserInCallStatusChange(event)),
    [APP_EVENTS.USER_DATA_CHANGE]: (event: UserChangedEvent) =>
      livingUsers.tell(event._id, (user) => user.handleUserDataChange(event)),
  });
  return () => {
    stop();
    livingUsers.clear();
  };
}
