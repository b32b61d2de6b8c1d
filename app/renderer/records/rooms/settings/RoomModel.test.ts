/*
 * Checks how RoomModel tells edited settings from saved ones and what it sends for them, as a JSON
 * difference for an existing room and as a form for a new one. Most tests only build a model and
 * read its answer; the last two sign in and save to a staged server, to cover a refused update and
 * a room cleared during its creation.
 */
import Backbone from 'backbone';
import { expect, test, vi } from 'vitest';
import { stageWithServerEachTest } from '../../../testing';
import { livingUsers } from '../../users';
import { type RoomAttributes, RoomModel } from '..';
import { creationForm } from './creationForm';

const stage = stageWithServerEachTest();
const link = { url: 'old', duration: 60, byApproveAccess: 0 };

/**
 * The order matters: the saved attributes go in first, the snapshot is taken, and only then are
 * the changes set. What the model sends is the difference between the last two steps.
 */
function edited(changes: RoomAttributes, saved?: RoomAttributes): RoomModel {
  const room = new RoomModel({
    id: 'r',
    name: 'Launch',
    readOnly: 0,
    safeChat: 1,
    extensionNumber: '7001',
    link,
    ...saved,
  });
  room.setPrevModelState();
  return room.set(changes);
}

// Some edits send more or less than they name. Setting readOnly to 1 also sends extensionNumber 0,
// while another number, an undefined value or a boolean for a switch sends nothing. A link edit
// sends the url with just the changed field, and removing the link names the url that was saved.
// With both call types on, or neither, only regular_call goes out.
test.each<[RoomAttributes, object]>([
  [{}, {}],
  [{ name: 'Launch 2' }, { name: 'Launch 2' }],
  [{ description: '' }, { description: '' }],
  [{ readOnly: 1 }, { readOnly: 1, extensionNumber: 0 }],
  [
    { extensionNumber: 0, safeChat: 0 },
    { extensionNumber: 0, safeChat: 0 },
  ],
  [{ extensionNumber: '7002', safeChat: undefined, name: undefined }, {}],
  [{ allowReactions: true, readOnly: true } as object, {}],
  [{ link: undefined }, { link: { delete: 'old' } }],
  [{ link: { ...link, duration: 0 } }, { link: { update: { url: 'old', duration: 0 } } }],
  [{ link: { ...link, new: true } }, { link: { create: { duration: 60, byApproveAccess: 0 } } }],
  [{ supportedCallTypes: { regular: false, conference: true } }, { supportedCallTypes: ['conference'] }],
  [{ supportedCallTypes: { regular: true, conference: true } }, { supportedCallTypes: ['regular_call'] }],
  [{ supportedCallTypes: {} }, { supportedCallTypes: ['regular_call'] }],
])('the edit %j is sent as %j', (changes, body) => {
  // With no change the request is an empty object, otherwise a JSON string, so both are brought to
  // one form before comparing.
  const request = edited(changes).getRequest();
  expect(typeof request === 'string' ? JSON.parse(request) : request).toEqual(body);
});

test('only settings count as a change, also when a value is edited in place', () => {
  // The link is copied because it is edited in place below; the shared constant would otherwise
  // change for later tests.
  const room = edited({ file: new Blob(), temporaryImage: 'data:' }, { link: { ...link } });
  room.get('users')?.add({ _id: 'ben' });
  expect(room.checkModelStateChange()).toBe(false);
  // No set call happens here, so the change can only be found by comparing with the snapshot,
  // which is a deep copy.
  Object.assign(room.getLink() ?? {}, { duration: 5 });
  expect(room.checkModelStateChange()).toBe(true);
  // Given an entry, the snapshot takes over that one key and keeps the rest as it was.
  room.setPrevModelState({ key: 'link', value: room.getLink() });
  expect(room.checkModelStateChange()).toBe(false);
});

test.each([
  [{ file: new Blob() }, false, true],
  [{ avatar: {} }, true, true],
  [{ avatar: {} }, false, false],
  [{}, true, false],
])('with %o, changed %s, the picture is sent: %s', (attributes, isChanged, isSent) => {
  // A chosen file is enough by itself; an avatar counts only together with the flag that it was
  // changed.
  expect(new RoomModel(attributes).getUpdateAvatar(isChanged)).toBe(isSent);
});

test('a name of 1 to 100 characters is valid, and an invalid room is not sent', () => {
  const isValid = (length: number) => new RoomModel({ name: 'a'.repeat(length) }).isValid();
  expect([0, 1, 100, 101].map(isValid)).toEqual([false, true, true, false]);
  const room = new RoomModel();
  // An invalid model makes save return false at once instead of a promise, and the messages are
  // left in validationError.
  expect([room.save(), room.validationError]).toEqual([
    false,
    { name: 'Group name must contain at least one character' },
  ]);
});

test('a new room becomes a form', () => {
  const file = new File(['picture'], 'a.png');
  const room = new RoomModel({
    name: 'Launch',
    description: undefined,
    supportedCallTypes: { conference: true },
    link: { new: true, duration: 0, byApproveAccess: 1, useOneTimePassword: 0 },
    administrators: ['ben', 'clara'],
    extPhones: new Backbone.Collection([{ name: 'Desk', phone: '+3' }]),
    tempUsers: [],
    readOnly: 0,
    file,
  });
  const phones = [
    { isExternal: true, name: 'The "shop"', number: '+1' },
    { isExternal: true, name: 'Lab', number: '2' },
  ];
  // Members are mixed on purpose: ben has _id, clara only id, and the two external ones must leave
  // the list of ids and become phone entries.
  room.get('users')?.add([{ _id: 'ben' }, ...phones, { id: 'clara' }]);

  // Defaults come before the given attributes, so users leads. The extPhones field appears twice,
  // once from the external members and once from the room's own list. The undefined description
  // and tempUsers give no field, and a readOnly of 0 is still sent, unlike the link's switch of 0.
  expect([...creationForm(room.attributes)]).toEqual([
    ['users', 'ben,clara,'],
    ['extPhones', '[{"name":"The \\"shop\\"","phone":"1"}, {"name":"Lab","phone":"2"}]'],
    ['supportedCallTypes', 'conference'],
    ['name', 'Launch'],
    ['extLnk', '{"duration":0,"byApproveAccess":1}'],
    ['administrators', 'ben,clara'],
    ['extPhones', '[{"name":"Desk","phone":"3"}]'],
    ['readOnly', '0'],
    ['file', file],
  ]);
});

test('a refused update is sent again as it was; a saved one never, so no second link is made', async () => {
  await stage.signIn();
  const made = { url: 'fresh', duration: 0 };
  await stage.server.knobs.answerWith({ path: '/room/r', status: 500 });
  await stage.server.knobs.answerWith({ path: '/room/r', body: { code: 1, data: { room: { link: made } } } });
  const room = edited({ name: 'Launch 2', link: { new: true, duration: 0 } });

  await expect(room.save()).rejects.toMatchObject({ status: 500 });
  await room.save();

  const sent = { method: 'PUT', body: { name: 'Launch 2', link: { create: { duration: 0 } } } };
  // The refusal leaves the snapshot alone, so the second save works out the same difference and
  // sends the same body.
  expect(await stage.server.requests('/room/r')).toMatchObject([sent, sent]);
  // After the success the wish for a new link has given way to the link that the server made, in
  // record and snapshot alike. That is why the removal below can name its url.
  expect([room.checkModelStateChange(), room.getLink()]).toEqual([false, made]);
  expect(room.unset('link').getRequest()).toBe('{"link":{"delete":"fresh"}}');
});

test('a room that is cleared while it is being created lets its members go and still reports the success', async () => {
  await stage.signIn();
  await stage.server.knobs.answerWith({
    path: '/room/',
    body: { code: 1, data: { room: { extensionNumber: '7001' } } },
  });
  const room = new RoomModel({ name: 'Launch' });
  const users = room.get('users');
  users?.add({ _id: 'ben' });
  // The callback reads the number from the model, so it also proves that the answer was stored
  // before the callback ran.
  const success = vi.fn(() => room.getExtNumber());

  const saving = room.save(undefined, { success });
  room.clear();
  // The same users collection stays in the record, but emptied, and its members are no longer held
  // anywhere.
  expect([room.attributes, livingUsers.size, room.soloUsersGroup()]).toEqual([{ users }, 0, true]);
  await saving;
  expect(success).toHaveReturnedWith('7001');
});
