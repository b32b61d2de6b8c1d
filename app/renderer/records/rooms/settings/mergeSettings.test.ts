/*
 * Checks what becomes of a user's unsaved edits when the server's settings change underneath them.
 * Each case starts from the same saved room, applies the user's edit, lets the model follow the
 * new state, and compares the contested settings, the record and the next request.
 */
import { expect, test } from 'vitest';
import { type RoomAttributes, RoomModel } from '..';

const link = { url: 'old', duration: 60, byApproveAccess: 1, createdAt: 1 };
/**
 * Another url marks a different link. If the user set the duration to 0 meanwhile, the edit moves
 * over to it, and the update names 'other' instead of 'old'.
 */
const renewed = { ...link, url: 'other', createdAt: 2 };
/**
 * A link still to be made has no url. An edited link that the server drops turns into such a wish,
 * with the user's duration of 0, and counts as contested.
 */
const wish = { new: true, duration: 60, byApproveAccess: 1 };

/** What the user changes, what the server holds meanwhile, what the form shows then, and what a save sends. */
test.each<[string, RoomAttributes, RoomAttributes, RoomAttributes, object, string[]?]>([
  ['nothing', {}, { name: 'Theirs', safeChat: 1, link: null }, { name: 'Theirs', safeChat: 1, link: null }, {}],
  ['something else', { name: 'Mine' }, { description: 'b' }, { name: 'Mine', description: 'b' }, { name: 'Mine' }],
  ['the same text', { name: 'Mine' }, { name: 'Theirs' }, { name: 'Mine' }, { name: 'Mine' }, ['name']],
  ['it alike', { name: 'New', safeChat: 1 }, { name: 'New', safeChat: 1 }, { name: 'New', safeChat: 1 }, {}],
  ['the number to one', { extensionNumber: 1 }, { extensionNumber: '7001' }, { extensionNumber: '7001' }, {}],
  [
    "the link's lifetime, and approval ends",
    { link: { ...link, duration: 0 } },
    { link: { ...link, byApproveAccess: 0 } },
    { link: { ...link, duration: 0, byApproveAccess: 0 } },
    { link: { update: { url: 'old', duration: 0 } } },
  ],
  [
    'the lifetime of a link that is renewed',
    { link: { ...link, duration: 0 } },
    { link: renewed },
    { link: { ...renewed, duration: 0 } },
    { link: { update: { url: 'other', duration: 0 } } },
  ],
  ['the link to a new one, as others do', { link: wish }, { link: renewed }, { link: renewed }, {}],
  [
    'the link to a new one, and approval ends',
    { link: wish },
    { link: { ...link, byApproveAccess: 0 } },
    { link: { ...wish, byApproveAccess: 0 } },
    { link: { create: { duration: 60, byApproveAccess: 0 } } },
  ],
  [
    'the lifetime of a link that goes',
    { link: { ...link, duration: 0 } },
    { link: null },
    { link: { ...wish, duration: 0 } },
    { link: { create: { duration: 0, byApproveAccess: 1 } } },
    ['link'],
  ],
  [
    'the link to none, and it is renewed',
    { link: null },
    { link: renewed },
    { link: null },
    { link: { delete: 'other' } },
    ['link'],
  ],
])('the user changes %s', (_what, own, held, shown, request, contested = []) => {
  const room = new RoomModel({ id: 'r', name: 'Launch', description: 'a', safeChat: 0, link });
  room.setPrevModelState();
  room.set(own);
  expect(room.follow(held)).toEqual(contested);
  expect(room.attributes).toMatchObject(shown);
  // An unchanged room answers an empty object, which String turns into '[object Object]'; swapping
  // that for '{}' lets every case be parsed alike.
  expect(JSON.parse(String(room.getRequest()).replace('[object Object]', '{}'))).toEqual(request);
  // The first call made the held settings the new base, so hearing the same state again must
  // contest nothing.
  expect(room.follow(held)).toEqual([]);
});
