/*
 * Prepares a room record, saves it to the server and leads the user to the result. createRoom
 * derives the role lists from the record's users and then goes through saveRecord. seatCallers
 * fills those users from the two callers and the picks, so it has to finish before createRoom
 * reads them. openNewRoom takes a saved room and announces it on the event bus once the chats
 * section is there.
 */
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHAT_TYPES, PAGE_NAMES, STATE_SETTING } from '../../core/consts';
import { checkStatusAdmin, checkStatusSpeaker, generateDefaultGroupName, navigateToChats } from '../../core/helpers';
import type { RoomModel, RoomRecord } from '../../records/rooms';
import { USER_STATUS, USER_TYPE, type UserAttributes, UserDetailService, type UserFields } from '../../records/users';

/** Sends the record as it is, and rejects when the server refuses. */
export async function saveRecord(record: RoomModel): Promise<RoomRecord> {
  const answer: unknown = await record.save();
  // An answer without a room gives an empty object, so the caller then gets no id.
  return record.parse(answer).room ?? {};
}

const idsOf = (users: UserAttributes[]) => users.flatMap(({ _id }) => _id ?? []);

export function createRoom(record: RoomModel): Promise<RoomRecord> {
  const members = record.get('users')?.map(({ attributes }) => attributes) ?? [];
  // A record with no members gives undefined, while members of whom none has the role give an
  // empty list.
  const idsWith = (hasRole: typeof checkStatusAdmin) =>
    members.length > 0 ? idsOf(members.filter(({ status }) => hasRole(status))) : undefined;
  record.set({ administrators: idsWith(checkStatusAdmin), speakers: idsWith(checkStatusSpeaker) }, { silent: true });
  if (record.get('readOnly')) record.set({ extensionNumber: STATE_SETTING.DISABLED });
  return saveRecord(record);
}

/** The two people of a private call administer the group that it grows into. */
export async function seatCallers(record: RoomModel, partnerId: string, picks: UserAttributes[]): Promise<void> {
  const partner = await new Promise<UserFields>((...on) => UserDetailService.getUserDetail(partnerId, ...on)).catch(
    (failure) => {
      console.error(`It is not possible to request user data, error: ${failure?.status}`);
      // Thrown on, so that a failed request leaves the record's name and users untouched.
      throw failure;
    },
  );
  const status = partner.type === USER_TYPE.DEFAULT ? USER_STATUS.ADMIN : USER_STATUS.USUAL;
  if (!record.has('name')) record.set({ name: generateDefaultGroupName() });
  const self = { _id: loginUserManager.getUserId() ?? '', status: USER_STATUS.ADMIN };
  record.get('users')?.reset([self, { _id: partnerId, status }, ...picks]);
}

export async function openNewRoom(room: RoomRecord): Promise<void> {
  appStateManager.resetCurrentChat();
  await new Promise<void>((resolve) => {
    // The section draws at once, so the ear must be there before the step.
    channel('chats-channel').once(APP_EVENTS.TAB_READY, resolve);
    // CHATS as the result means no wait: the listener comes off and the promise resolves at once.
    // With any other result it stays pending until TAB_READY.
    if (navigateToChats() !== PAGE_NAMES.CHATS) return;
    channel('chats-channel').off(APP_EVENTS.TAB_READY, resolve);
    resolve();
  });
  eventBus.trigger(APP_EVENTS.NEW_LOCAL_ROOM, { ...room, roomID: `${CHAT_TYPES.ROOM}-${room._id}` });
}
