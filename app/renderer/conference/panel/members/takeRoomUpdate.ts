/*
 * Applies an update in a fixed order: it removes those who have gone, sets the new statuses, and
 * fetches the roster if that does not account for everybody.
 */
import type { ConferenceParticipantsModel } from '../../../call-engine';
import type { RoomUpdate } from '../../../core/helpers';

/** Brings the room's members and roles into the roster. Whoever it does not know yet is fetched. */
export function takeRoomUpdate(roster: ConferenceParticipantsModel, update: RoomUpdate): void {
  const { usersCount, deletedUsers } = update;
  const users = Array.isArray(update.users) ? update.users : undefined;
  const countBefore = roster.getParticipantsCount();
  if (usersCount !== undefined && usersCount < countBefore) {
    const listed = users && new Set(users.map(({ id }) => id));
    const missing = () => roster.getAllParticipants().flatMap(({ id }) => (listed?.has(id as string) ? [] : [id]));
    // Named ids go before the comparison with the list; with neither, nobody is removed.
    for (const id of deletedUsers ? [deletedUsers].flat() : listed ? missing() : []) {
      roster.removeParticipant(id as string);
    }
  }
  for (const { id, status } of users ?? []) roster.getUser(id)?.setUserStatus(status);
  // Without a list just an unchanged count is enough: 25 against 26 leads to a fetch.
  const isComplete = users ? users.every(({ id }) => roster.getUser(id)) : usersCount === countBefore;
  if (!isComplete) roster.fetch();
}
