/*
 * Checks how roster entries are sorted into groups, first one entry at a time by role and type,
 * then for whole server lists. Conferences and regular calls are compared throughout, because a
 * regular call knows no moderators or speakers of its own when entries are grouped singly.
 */
import { expect, test } from 'vitest';
import { groupByRole, readRoster } from './rosterGroups';

const ADMIN = { userStatus: 2 };
const SPEAKER = { userStatus: 4 };

// Role bit 2 outranks a temporary speaker's flag, and that flag outranks the type: a guest of type
// 4 who may speak is among the speakers, not under 'link'.
test.each([
  [ADMIN, 'moderators', 'innerOnline'],
  [SPEAKER, 'speakers', 'innerOnline'],
  [{ userStatus: 3, isTempSpeaker: 1 }, 'moderators', 'innerOnline'],
  [{ isTempSpeaker: 1, type: 4 }, 'speakers', 'innerOnline'],
  [{ type: 4 }, 'link', 'link'],
  [{ type: 2 }, 'phone', 'phone'],
  [{ type: 3, isTempSpeaker: 0 }, 'phone', 'phone'],
  [{ type: 1, userStatus: 1 }, 'innerOnline', 'innerOnline'],
  [{}, 'innerOnline', 'innerOnline'],
])('%j belongs to %s in a conference, and to %s in a regular call', (entry, inConference, inRegularCall) => {
  expect([groupByRole(entry, false), groupByRole(entry, true)]).toEqual([inConference, inRegularCall]);
});

/**
 * Holds broken input as well: a null, an entry without `_id` and a string in place of a list. None
 * of them may appear in the result or stop the reading.
 */
const lists = {
  moderators: [{ _id: 'moderator' }],
  speakers: [{ _id: 'speaker', secondaryMedia: { audio: 0, video: 1 } }],
  attendees: [
    { _id: 'guest', type: 4 },
    { _id: 'phone', type: 3 },
    { _id: 'colleague', type: 1 },
    null,
    { name: 'Nobody' },
  ],
  innerOnline: [{ _id: 'raised', isTempSpeaker: true }],
  notConnected: [{ _id: 'absent', isTempSpeaker: true }],
  phone: 'no list',
};

test.each([
  [
    true,
    false,
    'moderator moderators, speaker speakers, guest innerOnline, phone innerOnline, colleague innerOnline, raised speakers, absent notConnected',
  ],
  [
    true,
    true,
    'moderator moderators, speaker speakers, guest innerOnline, phone innerOnline, colleague innerOnline, raised innerOnline, absent notConnected',
  ],
  [
    false,
    false,
    'moderator moderators, speaker speakers, guest link, phone phone, colleague innerOnline, raised speakers, absent notConnected',
  ],
  [
    false,
    true,
    'moderator innerOnline, speaker innerOnline, guest link, phone phone, colleague innerOnline, raised innerOnline, absent notConnected',
  ],
])(
  'reads the lists of a server (1.9.0 or later: %s; regular call: %s)',
  (isNewParticipantAvailable, isRegularCall, places) => {
    const { entries } = readRoster(lists, { isNewParticipantAvailable, isRegularCall });
    // The string also fixes the order of the entries. 'absent' stays in `notConnected` in all four
    // cases, despite its speaker's flag.
    expect([...entries].map(([id, { group }]) => `${id} ${group}`).join(', ')).toBe(places);
    expect(entries.get('speaker')?.fields.screenShared).toBe(true);
  },
);
