/*
 * Checks the helpers for people through the folder's index: versions, room and message ids, roles,
 * phones, avatars and status texts. The gates and statuses depend on the server version, which a
 * test sets with `runServerVersion` before it asks. The stage is set to English, which the
 * expected status texts rely on.
 */
import { describe, expect, test } from 'vitest';
import { stageEachTest } from '../../testing';
import { USER_MOOD_TYPES } from '../consts';
import {
  checkStatusOwner,
  compareAvailabilityFeatures,
  deleteStatus,
  destructMessageId,
  formatPhoneNumber,
  formPrivateRoomID,
  getAvatarColors,
  getChatIdFromRoomID,
  getCssPropertyValue,
  getFormattedChatType,
  getLetters,
  getPossibleUserStatus,
  getUserColor,
  getUserMood,
  isAdmin,
  isFirstMessageIdNewer,
  isOwner,
  isSpeaker,
  parseUserColor,
  type UserPresence,
  validateCityPhone,
} from '.';
import { runServerVersion } from './serverVersion.fixture';

stageEachTest({ language: 'en' });

describe('feature gates', () => {
  // Parts compare as numbers, so 1.10.4 reaches 1.9.0 although it sorts lower as text. An absent
  // part counts as 0: 1.10 reaches 1.10.0 but not 1.10.1.
  test.each([
    ['1.10.4', '1.10.4', true],
    ['1.10.4', '1.9.0', true],
    ['1.10.4', '1.10.5', false],
    ['1.10.10', '1.11.0', false],
    ['2.0.0', '1.10.5', true],
    ['1.10', '1.10.0', true],
    ['1.10', '1.10.1', false],
    ['1.10.4-rc1', '1.10.3', false],
    ['1.10.4-rc1', '1.9.0', true],
  ])('server %s reaches %s: %s', (server, required, reaches) => {
    runServerVersion(server);
    expect(compareAvailabilityFeatures(required)).toBe(reaches);
  });

  // No version is set here, and then not even 0.0.0 is reached.
  test('all are closed without system information', () => {
    expect(compareAvailabilityFeatures('0.0.0')).toBe(false);
  });
});

// The user created first leads, whatever the order of the arguments: "z" comes before "b" here.
// With equal times the ids decide, so "twin" precedes "z". A chat with oneself has another type
// and holds the id once.
test('both users of a private chat form the same room id', () => {
  const anna = { _id: 'z', created: 1 };
  const ben = { _id: 'b', created: 2 };
  expect([formPrivateRoomID(anna, ben), formPrivateRoomID(ben, anna)]).toEqual(['1-z-b', '1-z-b']);
  expect(formPrivateRoomID(anna, anna)).toBe('4-z');
  expect(formPrivateRoomID(anna, { _id: 'twin', created: 1 })).toBe('1-twin-z');
});

// The reader's own id is "me", and the other one is wanted on whichever side it stands. A room
// with oneself gives null, but a text without any id gives undefined.
test.each([
  ['1-me-ben', 'ben'],
  ['1-ben-me', 'ben'],
  [getFormattedChatType(3, 'room'), 'room'],
  [getFormattedChatType(-1, 'channel'), 'channel'],
  ['4-me', null],
  ['3', undefined],
  ['', undefined],
])('the chat of room "%s" is %s', (roomID, chatId) => {
  expect(getChatIdFromRoomID(roomID, 'me')).toBe(chatId);
});

test('message ids are compared by their second, other ids as texts', () => {
  // Eight hex digits for the second and sixteen more make an id of 24 characters.
  const id = (second: string, rest: string) => second.padStart(8, '0') + rest.repeat(16);
  expect(destructMessageId(id('ff', '0'))).toEqual({ timestamp: 255 });
  expect(destructMessageId('x'.repeat(24))).toBeUndefined();
  // Hex 10 is 16 and f is 15, so the second decides although the rest is lower. Within the same
  // second neither id is newer.
  expect(isFirstMessageIdNewer(id('10', '0'), id('f', 'f'))).toBe(true);
  expect(isFirstMessageIdNewer(id('10', 'f'), id('10', '0'))).toBe(false);
  expect(isFirstMessageIdNewer('b', 'a')).toBe(true);
});

// Status 7 holds the bits of 3 and the speaker's 4. `checkStatusOwner` accepts it, but `isOwner`
// wants exactly 3 and finds only "b". The id "d" is no member and so holds no role.
test('roles are bits, but only status 3 is the owner among members', () => {
  const members = [
    { id: 'a', status: 7 },
    { id: 'b', status: 3 },
    { id: 'c', status: 4 },
  ];
  const holders = (hasRole: typeof isAdmin) => ['a', 'b', 'c', 'd'].filter((id) => hasRole(members, id)).join('');
  expect([isOwner, isAdmin, isSpeaker].map(holders)).toEqual(['b', 'ab', 'ac']);
  expect([7, 2, undefined].map(checkStatusOwner)).toEqual([true, false, false]);
  // Taking bit 2 from 7 leaves 5. Taking it from 4, which lacks it, changes nothing.
  expect([deleteStatus(7, 2), deleteStatus(4, 2)]).toEqual([5, 4]);
});

// Ten digits are too few for a form. The last two numbers with a form have 12 digits for 11
// places, so they show as they were typed, cut to 25 characters.
test.each([
  ['+7 912 345 67 89', '+7 (912) 345-67-89', true],
  ['8 912 345 67 89', '8 (912) 345-67-89', true],
  ['912 345 67 89', '912 345 67 89', false],
  ['+49 30 1234 5678', '+49 30 1234 5678', true],
  ['1 - 2 - 3 - 4 - 5 - 6 - 789012', '1 - 2 - 3 - 4 - 5 - 6 - 7', true],
  ['', null, false],
])('the phone "%s" shows as %s', (phone, shown, hasForm) => {
  expect(formatPhoneNumber(phone)).toBe(shown);
  // A number without a form comes back as the very same text, so a difference means that a form
  // was found.
  expect(validateCityPhone(phone) !== phone).toBe(hasForm);
});

test('avatars get initials and a colour of the theme', () => {
  expect(['Анна-Мария  Петрова', 'ёж 7 (x)'].map(getLetters)).toEqual(['АП', 'Ж7X']);
  // Two hundred names are enough to meet each colour of the theme at least once.
  const colors = new Set(Array.from({ length: 200 }, (_, index) => getUserColor(`Anna Petrova ${index}`)));
  expect(colors).toEqual(new Set(getAvatarColors()));
  expect(getUserColor('Anna', false)).toMatch(/^[\da-f]{6}$/i);
  expect(['0xA1b2c3', '0xA1b2c3;x', '#A1b2c3', null].map(parseUserColor)).toEqual(['#A1b2c3', null, null, null]);
});

describe('status texts', () => {
  const mood = { type: USER_MOOD_TYPES.VACATION, text: 'till May' };
  const inCall = { inCall: 1, showCallStatus: 1, onlineStatus: 1 };

  // The rows go down the order of precedence: do not disturb, call, mood, online. Server 1.9.0
  // knows moods but not calls, and 1.6.4 knows neither, so the same user reads differently on
  // each.
  test.each<[string, UserPresence, string | undefined]>([
    ['1.10.0', { ...inCall, mood, doNotDisturb: 1 }, 'Do not disturb'],
    ['1.10.0', { ...inCall, mood }, 'In call'],
    ['1.10.0', { ...inCall, mood, showCallStatus: 0 }, 'On vacation till May'],
    ['1.9.0', { ...inCall, mood: { type: USER_MOOD_TYPES.OTHER, text: 'Lunch' } }, 'Lunch'],
    ['1.9.0', { ...inCall, mood: { type: USER_MOOD_TYPES.NOT_SET, text: 'old' } }, 'online'],
    ['1.6.4', { ...inCall, mood }, 'online'],
    ['1.10.0', { onlineStatus: 0 }, undefined],
  ])('on server %s the user %j is "%s"', (version, user, text) => {
    runServerVersion(version);
    expect(getPossibleUserStatus(user)?.text).toBe(text);
  });

  // With the call ignored and no mood set, online is what remains. On a server without moods,
  // refusing the fall-back gives null.
  test('the call and the fall-back can be left out', () => {
    runServerVersion('1.10.0');
    expect(getUserMood(inCall, true)).toEqual({
      text: 'online',
      type: 8,
      color: getCssPropertyValue('--color-status-online'),
    });
    runServerVersion('1.6.4');
    expect(getPossibleUserStatus(inCall, false)).toBeNull();
  });
});
