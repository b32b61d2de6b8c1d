/*
 * Sorts the participant lists of a server's answer into the groups of a roster. `readRoster` walks
 * the known lists in a fixed order, lets `groupOfListed` judge each entry, and returns the entries
 * by user id together with the groups that were mentioned. `groupByRole` judges a single
 * participant by his status instead of the list he stands in. Where neither list nor role decides,
 * the user's type does.
 */
import { asRecord } from '../../connection/session';
import { USER_TYPES } from '../../core/consts';
import { checkStatusAdmin, checkStatusSpeaker } from '../../core/helpers';
import type { ConferenceParticipantAttributes } from './ConferenceParticipantModel';

export const ROSTER_GROUPS = ['moderators', 'speakers', 'innerOnline', 'link', 'phone', 'notConnected'] as const;

export type RosterGroup = (typeof ROSTER_GROUPS)[number];

/** As older servers name them too, in the order in which they are read: whoever is listed twice stays where he came last. */
const LISTS = ['moderators', 'speakers', 'attendees', ...ROSTER_GROUPS.slice(2)] as const;

const GROUP_OF_TYPE: Record<number, RosterGroup> = {
  [USER_TYPES.EXTERNAL]: 'link',
  [USER_TYPES.EXTERNAL_PHONE]: 'phone',
  [USER_TYPES.PHONE]: 'phone',
};

function groupByType({ type }: ConferenceParticipantAttributes): RosterGroup {
  // A missing type counts as `DEFAULT`, and a type that the table doesn't name falls to
  // 'innerOnline'.
  return GROUP_OF_TYPE[type ?? USER_TYPES.DEFAULT] ?? 'innerOnline';
}

export function groupByRole(entry: ConferenceParticipantAttributes, isRegularCall: boolean): RosterGroup {
  const { userStatus, isTempSpeaker } = entry;
  const isAdmin = checkStatusAdmin(userStatus);
  if (!isAdmin && !checkStatusSpeaker(userStatus) && !isTempSpeaker) return groupByType(entry);
  // The role is judged before the type, so in a regular call a speaker on the phone lands in
  // 'innerOnline', not in 'phone'.
  if (isRegularCall) return 'innerOnline';
  return isAdmin ? 'moderators' : 'speakers';
}

interface Format {
  /** From server 1.9.0 on. */
  isNewParticipantAvailable: boolean;
  isRegularCall: boolean;
}

function groupOfListed(
  list: (typeof LISTS)[number],
  entry: ConferenceParticipantAttributes,
  { isNewParticipantAvailable, isRegularCall }: Format,
): RosterGroup {
  if (list === 'notConnected') return list;
  // This return comes before the check for temporary speakers, so in the older format such an
  // attendee is still grouped by type.
  if (list === 'attendees' && !isNewParticipantAvailable) return groupByType(entry);
  const isSpeakingRole = list === 'moderators' || list === 'speakers';
  if (isSpeakingRole && isRegularCall && !isNewParticipantAvailable) return 'innerOnline';
  if (entry.isTempSpeaker && !isRegularCall) return 'speakers';
  return list === 'attendees' ? 'innerOnline' : list;
}

interface Listed {
  /** Who belongs where, by user id. */
  entries: Map<string, { group: RosterGroup; fields: ConferenceParticipantAttributes }>;
  /** The groups of which the answer spoke. */
  groups: Set<RosterGroup>;
}

export function readRoster(lists: Record<string, unknown>, format: Format): Listed {
  const entries: Listed['entries'] = new Map();
  const groups: Listed['groups'] = new Set();
  for (const list of LISTS) {
    const listed = lists[list];
    if (!Array.isArray(listed)) continue;
    // An empty list counts as mentioned too: `attendees: []` in the newer format adds
    // 'innerOnline'. So "nobody is there" differs from "nothing was said".
    groups.add(groupOfListed(list, {}, format));
    for (const listedEntry of listed) {
      // The copy keeps `screenShared` below from being written into the server's answer.
      const fields: ConferenceParticipantAttributes = { ...asRecord(listedEntry) };
      if (typeof fields._id !== 'string') continue;
      const { secondaryMedia } = fields;
      if (secondaryMedia) fields.screenShared = Boolean(secondaryMedia.audio || secondaryMedia.video);
      const group = groupOfListed(list, fields, format);
      groups.add(group);
      // A later list replaces the entry of an earlier one, but the earlier group stays in
      // `groups`.
      entries.set(fields._id, { group, fields });
    }
  }
  return { entries, groups };
}
