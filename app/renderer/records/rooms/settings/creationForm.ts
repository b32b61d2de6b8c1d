/*
 * Turns the attributes of a new room into the multipart form that creates it. Each attribute
 * yields a list of fields, which may be empty or hold more than one, and these are appended one
 * after another. Members, phones, link and call types have formats of their own; the rest is sent
 * as text or as a file.
 */
import { CALL_TYPE } from '../enumerations';
import type { PhoneEntry, RoomLink } from '../records';
import type { CallTypeFlags, RoomAttributes } from './RoomAttributes';

type Field = [name: string, value: string | Blob];

const NEVER_SENT = ['create', 'tempUsers', 'tempExternalUsers'];

export function toPhoneEntry(name = '', number = ''): PhoneEntry {
  // Only a leading plus is dropped, so '+74950000000' becomes '74950000000'.
  return { name, phone: number.replace(/^\+/, '') };
}

export function toCallTypes({ regular, conference }: CallTypeFlags): CALL_TYPE[] {
  return [...(regular ? [CALL_TYPE.REGULAR] : []), ...(conference ? [CALL_TYPE.CONFERENCE] : [])];
}

function phoneFields(phones: PhoneEntry[]): Field[] {
  return phones.length > 0 ? [['extPhones', `[${phones.map((phone) => JSON.stringify(phone)).join(', ')}]`]] : [];
}

function memberFields(members: RoomAttributes['users']): Field[] {
  const records = members?.map(({ attributes }) => attributes) ?? [];
  // Every id is followed by a comma, the last one too: ben and clara give 'ben,clara,'.
  const ids = records.filter(({ isExternal }) => !isExternal).map(({ _id, id }) => `${_id ?? id},`);
  const phones = records.filter(({ isExternal }) => isExternal).map(({ name, number }) => toPhoneEntry(name, number));
  return [...(ids.length > 0 ? [['users', ids.join('')] satisfies Field] : []), ...phoneFields(phones)];
}

function linkField({ duration, byApproveAccess, useOneTimePassword }: RoomLink): Field {
  // A switch that is 0 or missing is left out, but a duration of 0 stays: duration 0,
  // byApproveAccess 1 and useOneTimePassword 0 give {"duration":0,"byApproveAccess":1}.
  const switches = { ...(byApproveAccess && { byApproveAccess }), ...(useOneTimePassword && { useOneTimePassword }) };
  return ['extLnk', JSON.stringify({ duration, ...switches })];
}

function fieldsOf(room: RoomAttributes, name: string): Field[] {
  const value: unknown = Reflect.get(room, name);
  if (value === undefined || value === null || NEVER_SENT.includes(name)) return [];
  switch (name) {
    case 'users':
    case 'externalUsers':
      return memberFields(room[name]);
    case 'extPhones':
      return phoneFields(room.extPhones?.map((entry) => toPhoneEntry(entry.get('name'), entry.get('phone'))) ?? []);
    case 'link':
      return [linkField(value)];
    case 'supportedCallTypes':
      return [[name, toCallTypes(value).join(',')]];
    default:
      // An array turns into its items joined by commas, so the administrators ben and clara are
      // sent as 'ben,clara'.
      return [[name, value instanceof Blob ? value : String(value)]];
  }
}

/** The fields stand in the order in which the attributes were set. */
export function creationForm(room: RoomAttributes): FormData {
  const form = new FormData();
  // Fields are appended, not set, because a name may occur twice: extPhones can come from members
  // and from the room's own list.
  for (const [name, value] of Object.keys(room).flatMap((key) => fieldsOf(room, key))) form.append(name, value);
  return form;
}
