/*
 * Works out what an update must tell the server when a room's attributes go from one state to
 * another. Each setting has a rule that compares the old value with the new one and answers either
 * what to send or something that counts as no change. `settingChange` turns the latter into a
 * plain false, and `settingChanges` gathers the rest into one object, walking the settings in the
 * order of the rule table.
 */
import _ from 'underscore';
import { STATE_SETTING } from '../../../core/consts';
import { CALL_TYPE, READ_ONLY } from '../enumerations';
import type { RoomLink } from '../records';
import { toCallTypes } from './creationForm';
import type { CallTypeFlags, RoomAttributes } from './RoomAttributes';

export const LINK_SETTINGS = ['duration', 'byApproveAccess', 'useOneTimePassword'] as const;

/**
 * Answers false for deeply equal values, and otherwise the new value itself, which may be empty or
 * undefined.
 */
function changedValue(previous: unknown, current: unknown): unknown {
  return !_.isEqual(previous, current) && current;
}

/**
 * Only the two switch states are ever sent. Any other value in the field, such as undefined,
 * counts as no change.
 */
function changedSwitch(previous: unknown, current: unknown): unknown {
  return (current === STATE_SETTING.DISABLED || current === STATE_SETTING.ENABLED) && changedValue(previous, current);
}

/** The server takes exactly one kind. */
function changedCallTypes(previous: CallTypeFlags = {}, current?: CallTypeFlags): unknown {
  if (!current || _.isEqual(toCallTypes(previous), toCallTypes(current))) return false;
  // With no kind switched on, the regular one is sent, so the list has exactly one entry.
  return [toCallTypes(current)[0] ?? CALL_TYPE.REGULAR];
}

function changedLink(previous?: RoomLink | null, current?: RoomLink | null): unknown {
  if (!current) return previous ? { delete: previous.url } : false;
  // A link marked as new is created even where an old one exists, and the old address is not sent
  // along.
  if (!previous || current.new) return { create: _.pick(current, ...LINK_SETTINGS) };
  if (_.isEqual(previous, current)) return false;
  const changed = LINK_SETTINGS.filter((name) => previous[name] !== current[name]);
  // The address tells which link is meant, and only settings that differ go with it: a duration
  // going from 30 to 60 gives `url` and `duration: 60`.
  return { update: { url: previous.url, ..._.pick(current, changed) } };
}

/** In the order in which an update names them. */
const RULES = {
  name: changedValue,
  description: changedValue,
  readOnly: changedValue,
  supportedCallTypes: changedCallTypes,
  link: changedLink,
  extensionNumber: changedSwitch,
  safeChat: changedSwitch,
  mobileOnlyMessageAccess: changedSwitch,
  guestMessageAccessForbidden: changedSwitch,
  showHandRaisedUsersToAll: changedSwitch,
  showCallStatisticsAdminsOnly: changedSwitch,
  allowReactions: changedSwitch,
  hideUsersWithoutAudioVideo: changedValue,
};

export type RoomSetting = keyof typeof RULES;

export const ROOM_SETTINGS = Object.keys(RULES) as RoomSetting[];

/** What the server is told about one setting, or false. */
export function settingChange(setting: RoomSetting, previous: RoomAttributes, current: RoomAttributes): unknown {
  const rule = RULES[setting] as typeof changedValue;
  // Not `||`: an emptied description is an empty string, and that has to reach the server.
  const change = rule(previous[setting], current[setting]) ?? false;
  return typeof change === 'boolean' ? false : change;
}

export function settingChanges(previous: RoomAttributes, current: RoomAttributes): Record<string, unknown> {
  const changes: Record<string, unknown> = {};
  for (const setting of ROOM_SETTINGS) {
    const change = settingChange(setting, previous, current);
    if (change !== false) changes[setting] = change;
    // A channel has no extension number.
    if (setting === 'readOnly' && change === READ_ONLY.YES) changes.extensionNumber = STATE_SETTING.DISABLED;
  }
  return changes;
}
