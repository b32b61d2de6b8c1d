import _ from 'underscore';
import { MIN_SERVER_VERSION, STATE_SETTING } from '../../core/consts';
import { compareAvailabilityFeatures, deepCopy } from '../../core/helpers';
import { CALL_TYPE, READ_ONLY, type RoomAttributes, RoomModel, type RoomRecord } from '../../records/rooms';
import { newLink } from '../access/linkLifetimes';
import { areExtNumbersAvailable } from '../access/telephony';
import type { EditableRoom } from './modalOptions';

const NOT_EDITED = [
  'linkId',
  'hasGuests',
  'created',
  'users',
  'organizationId',
  'modified',
  'usersCount',
  'userStatus',
  'userModels',
  'chat',
];

const OUTLAST_CANCEL = ['readOnly', 'users', 'externalUsers', 'avatar', 'file', 'temporaryImage'];

function newRoom(): RoomAttributes {
  return {
    showCallStatisticsAdminsOnly: STATE_SETTING.DISABLED,
    guestMessageAccessForbidden: STATE_SETTING.DISABLED,
    hideUsersWithoutAudioVideo: STATE_SETTING.DISABLED,
    extensionNumber: Number(areExtNumbersAvailable()),
    allowReactions: Number(compareAvailabilityFeatures(MIN_SERVER_VERSION.REACTIONS)),
    link: newLink(),
  };
}

function initStates(room: EditableRoom): RoomAttributes {
  const callTypes = room.supportedCallTypes ?? [];
  return {
    ...(_.omit(room, NOT_EDITED) as RoomAttributes),
    id: room._id ?? room.chatId,
    description: room.description ?? '',
    readOnly: room.readOnly ?? room.isReadOnly ?? READ_ONLY.NO,
    supportedCallTypes: {
      regular: callTypes.includes(CALL_TYPE.REGULAR),
      conference: callTypes.includes(CALL_TYPE.CONFERENCE),
    },
  };
}

/** What a chat's record knows of the settings now. A room without a link is read without one. */
export function heldSettings(room: RoomRecord): RoomAttributes {
  const settings = initStates({ ...room, link: room.link ?? null });
  const isKnown = (_value: unknown, name: string) => name === 'link' || room[name as keyof RoomRecord] !== undefined;
  return _.pick(settings, isKnown) as RoomAttributes;
}

/** What all steps read and write. Without a room it is one that is still to be created. */
export function createWorkingRecord(room?: EditableRoom): RoomModel {
  const record = new RoomModel(room ? initStates(room) : newRoom());
  record.setPrevModelState();
  return record;
}

/** What the user has changed so far. */
export function editsOf(record: RoomModel): RoomAttributes {
  const held = record.getPrevModelState();
  const isEdited = (value: unknown, name: string) =>
    !OUTLAST_CANCEL.includes(name) && !_.isEqual(value, Reflect.get(held, name));
  return deepCopy(_.pick(record.attributes, isEdited) as RoomAttributes);
}

/** Nobody can ring the subscribers of a channel. */
export function dropPhones(record: RoomModel): void {
  for (const members of [record.get('users'), record.get('externalUsers')]) {
    members?.remove(members.filter((member) => Boolean(member.get('isExternal'))));
  }
}

/** Back to what the server holds but for these edits: a setting that the room never had goes, too. */
export function resetModel(record: RoomModel, edits: RoomAttributes = {}): void {
  const saved = _.omit(record.getPrevModelState(), OUTLAST_CANCEL);
  const added = _.difference(record.keys(), Object.keys(saved), OUTLAST_CANCEL);
  for (const name of added) record.unset(name as keyof RoomAttributes, { silent: true });
  record.set({ ...saved, ...edits }, { silent: true });
}
