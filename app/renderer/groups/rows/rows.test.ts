/*
 * Checks member rows by what is visible on the page. `showRow` sets the viewer, builds a room with
 * one member and puts the row on the stage; the tests then read its text, its badge or its
 * collection.
 */
import { expect, test } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { ChatModel } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { RoomUsersCollection } from '../../records/rooms';
import type { UserAttributes } from '../../records/users';
import { stageEachTest, visibleLines } from '../../testing';
import { findMembers, GroupMemberView } from '.';

const stage = stageEachTest();

/**
 * The viewer is "anna" and the member "ben", unless `member` brings another `_id`: "anna" there
 * makes it the viewer's own row. Viewer type 4 stands for a guest in the cases below.
 */
function showRow(member: UserAttributes, viewerType = 1, supportedCallTypes = ['regular_call']) {
  loginUserManager.setUser({ _id: 'anna', type: viewerType });
  const chat = new ChatModel(groupEntry('team', {}, { supportedCallTypes }));
  const collection = new RoomUsersCollection([{ _id: 'ben', name: 'Ben', type: 1, ...member }]);
  // Releases both records with the stage, so that they do not live on into the next test.
  stage.onClose(() => [chat, collection].map((record) => record.release()));
  return stage.show(new GroupMemberView({ model: collection.at(0), chat, collection }));
}

// Each case gives a title, the member's fields, the viewer's type and the lines expected. The name
// with tags must appear as typed, and the same phone number is formatted for a user but replaced
// by a general word for a guest.
test.each<[string, UserAttributes, number, string[]]>([
  ['the own row', { _id: 'anna', name: '<b>A</b>' }, 1, ['(Me) <b>A</b>', 'never been seen']],
  ['a hidden call', { inCall: 1, showCallStatus: 0, onlineStatus: 1 }, 1, ['Ben', 'online']],
  ['a namesake', { position: 'Designer', companyName: 'Studio' }, 1, ['Ben', 'Designer, Studio', 'never been seen']],
  ['a phone', { type: 3, sip: [{ shortPhone: '79123456789' }] }, 1, ['Ben', '+7 (912) 345-67-89']],
  ['an outside phone', { type: 2, sip: [{ shortPhone: '79123456789' }] }, 1, ['Ben', '+7 (912) 345-67-89']],
  ['a phone, to a guest', { type: 3, sip: [{ shortPhone: '79123456789' }] }, 4, ['Ben', 'Phone number']],
  ['a guest, to a guest', { type: 4, userid: 'ben@example.org' }, 4, ['Ben', 'External user']],
])('tells of %s', (_title, member, viewerType, lines) => {
  expect(visibleLines(showRow(member, viewerType).el)).toEqual(lines);
});

// Status 4 gives a badge in a conference and none in a room with regular calls, so both conditions
// are covered.
test.each([
  [6, 'conference', 'Administrator'],
  [4, 'conference', 'Speaker'],
  [4, 'regular_call', ''],
  [1, 'conference', ''],
])('the badge follows to role %i in a room of type %s', (status, callType, title) => {
  // The row is drawn with status 2 and the new status is set afterwards, so the test covers the
  // redrawing on change and not just the first drawing.
  const row = showRow({ status: 2 }, 1, [callType]);
  row.model.set({ status });
  expect(row.$('.js-user-role').attr('data-melbo-title')).toBe(title);
  expect(row.$('.js-user-role svg:visible')).toHaveLength(title ? 1 : 0);
});

test('the search takes its text literally, in name and login, and puts the viewer first', () => {
  // "Ben (QA)" matches by name and "a(qa" by login, while "vera" has neither. The viewer is added
  // last and must still come first.
  const { collection } = showRow({ name: 'Ben (QA)' });
  collection.add([{ _id: 'vera' }, { _id: 'anna', userid: 'a(qa' }]);
  expect(findMembers((collection as RoomUsersCollection).models, ' (Qa ').map(({ id }) => id)).toEqual(['anna', 'ben']);
});
