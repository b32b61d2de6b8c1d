/*
 * Creates, changes and deletes rooms together with what follows from it for members, entries,
 * links, requests and service messages. A room is saved before its members are seated or its
 * requests settled, because those steps work on the saved state. createRoom turns guests away
 * itself, but whoever calls updateRoom or deleteRoom must have checked the right to it.
 */
import { endCallOf } from '../calls/followRoom';
import { roomChat } from '../chats/Chat';
import { type Avatar, forbidden, invalid, randomId, type ServerState, USER_TYPE, type User } from '../core';
import { SERVICE_ACTION } from '../messages/content';
import { postServiceMessage } from '../messages/posting';
import { acceptRequests, rejectRequests, requestsIn } from './joinRequests';
import { makeLink } from './links';
import { allowedRoles, dropEntry, renewAccess, seatMember } from './membership';
import { phoneUser } from './phones';
import { type Link, makeRoom, membersOf, ROLE, type Room, roomRecord, saveRoom } from './Room';
import type { NewRoom, RoomUpdate } from './roomSchemas';

/**
 * Given when no room has a number yet.
 */
const FIRST_EXTENSION_NUMBER = 7001;

export function createRoom(state: ServerState, me: User, form: NewRoom, avatar: Avatar): Room {
  if (me.type !== USER_TYPE.inner) throw forbidden('Guests cannot create rooms');
  // What is split off here needs work of its own and must not slip into the room through the
  // settings.
  const { users, administrators, speakers, extPhones, extLnk, extensionNumber, supportedCallTypes, ...settings } = form;
  const room = saveRoom(
    state,
    makeRoom({
      ...settings,
      ...(supportedCallTypes.length > 0 && { supportedCallTypes }),
      _id: randomId(),
      created: state.now(),
      avatar,
      link: extLnk ? issueLink(state, extLnk) : null,
      extensionNumber: extensionNumber ? freeExtensionNumber(state) : null,
    }),
  );
  // The creator is left out, or the entry built here would compete with their own. The lists of
  // administrators and speakers merely mark people: an id that stands there but not among the
  // users is not invited.
  const invited = [...users, ...extPhones.map((phone) => phoneUser(state, phone)._id)]
    .filter((id) => id !== me._id)
    .map((id) => ({
      id,
      status: (administrators.includes(id) ? ROLE.admin : 0) | (speakers.includes(id) ? ROLE.speaker : 0),
    }));
  // allowedRoles strips the creator's bit from newcomers, so the creator's own entry is put in
  // beside it.
  const members = [{ id: me._id, status: ROLE.creator | ROLE.admin }, ...allowedRoles(state, room, invited)];
  for (const member of members) seatMember(state, room, member);
  const chat = roomChat(room._id);
  // Everybody is seated by now, so the records show the full list of members.
  for (const { id } of members.filter((member) => state.lines.isOnline(member.id))) {
    state.sendTo(id, 'new_room', { roomID: chat.roomID, conversation: roomRecord(state, room, id) });
  }
  // Seating marks the newest message as read, so this one has to come afterwards to count as new.
  postServiceMessage(state, chat, me._id, { actionType: SERVICE_ACTION.created, text: room.name });
  return room;
}

export function updateRoom(state: ServerState, me: User, room: Room, update: RoomUpdate & { avatar?: Avatar }): Room {
  const { link, extensionNumber, ...settings } = update;
  const fields: Partial<Room> = { ...settings, modified: state.now() };
  if (link) fields.link = changedLink(state, room, link);
  // Left out, the number stays as it is; 0 takes it away; 1 keeps the present number or finds a
  // free one.
  if (extensionNumber !== undefined) {
    fields.extensionNumber = extensionNumber ? (room.extensionNumber ?? freeExtensionNumber(state)) : null;
  }
  const changed = saveRoom(state, { ...room, ...fields });
  const chat = roomChat(room._id);
  const memberIds = membersOf(state, room._id).map(({ id }) => id);
  // Undefined means that the link was not touched, null that the room has none now.
  const linkId = link && (changed.link?.url ?? null);
  state.sendTo(memberIds, 'room_updated', { ...fields, ...(link && { linkId }), _id: room._id, roomID: chat.roomID });

  // The changed room must be passed, since access is worked out from its switches.
  if ('mobileOnlyMessageAccess' in fields || 'guestMessageAccessForbidden' in fields) renewAccess(state, changed);
  if (link) settleRequests(state, changed, link);
  const write = (actionType: number) => postServiceMessage(state, chat, me._id, { actionType, text: changed.name });
  // Sending the same name again writes no message.
  if (changed.name !== room.name) write(SERVICE_ACTION.renamed);
  if (fields.avatar) write(SERVICE_ACTION.pictureChanged);
  return changed;
}

export function deleteRoom(state: ServerState, room: Room): void {
  endCallOf(state, room);
  const { _id } = room;
  const { roomID } = roomChat(_id);
  // Goes by entries, not members, so people who still wait for approval lose the room from their
  // list too.
  for (const userId of state.store.column<string>('SELECT userId FROM entries WHERE roomID = ?', roomID)) {
    dropEntry(state, _id, userId);
  }
  state.store.run('DELETE FROM messages WHERE roomID = ?', roomID);
  state.store.run('DELETE FROM rooms WHERE id = ?', _id);
}

/** A room has one link: a new one retires the old code. */
function changedLink(state: ServerState, { link }: Room, change: NonNullable<RoomUpdate['link']>): Link | null {
  if ('create' in change) return issueLink(state, change.create);
  if (!link || link.url !== ('delete' in change ? change.delete : change.update.url))
    throw invalid("Not the room's link");
  // An update keeps createdAt, so a new duration counts from the link's creation: one made at
  // 10:00 and set to 120 minutes ends at 12:00.
  return 'delete' in change ? null : { ...link, ...change.update };
}

/** Those who wait came by the old link. It lets them in when it admits everybody now, and takes them along when it goes. */
function settleRequests(state: ServerState, room: Room, change: NonNullable<RoomUpdate['link']>): void {
  // An update that does not mention byApproveAccess leaves everybody waiting.
  const waiting = requestsIn(state, room._id);
  if (!('update' in change)) rejectRequests(state, room, waiting);
  else if (change.update.byApproveAccess === 0) acceptRequests(state, room, waiting);
}

function issueLink(state: ServerState, settings: Partial<Link>): Link {
  const link = makeLink(state, settings);
  state.noteSecret(link.url);
  return link;
}

function freeExtensionNumber(state: ServerState): string {
  // The cast compares numbers, not text, by which 9999 would beat 10000. If the highest is 7004,
  // the next is 7005, and gaps below it are not filled.
  const highest = state.store.value<number>("SELECT max(CAST(record ->> 'extensionNumber' AS INTEGER)) FROM rooms");
  return String(highest ? highest + 1 : FIRST_EXTENSION_NUMBER);
}
