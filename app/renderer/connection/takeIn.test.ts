/*
 * Tests how received records are put right in place: wrong ids and fields go, names and texts are
 * made readable, and mentions show the names they stand for. Most tests pass a parsed value in and
 * then look at that same value, as the functions return only whether it may be used. What is
 * logged counts as well, since a removed field must leave one message and an untouched record
 * none.
 */
import _ from 'underscore';
import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { decryptText, encryptText } from '../core/cipher';
import { localizationManager } from '../core/i18n';
import { takeIn, takeInAnswer } from './takeIn';

let logged: MockInstance<typeof console.error>;

// A new spy for each test, so the counts of calls start at zero.
beforeEach(() => {
  logged = vi.spyOn(console, 'error').mockImplementation(() => {});
});

afterEach(() => {
  vi.restoreAllMocks();
});

/** As it is parsed: only so can a record have a field "__proto__". */
const BAD = '{"toString":1,"valueOf":2,"__proto__":{"toString":3}}';

test('the one record that was asked for may stand in the place of a list', () => {
  const answer = { data: { list: { _id: 'a' } } };
  expect([takeInAnswer(answer), answer]).toEqual([true, { data: { list: [{ _id: 'a' }] } }]);
  expect(logged).not.toHaveBeenCalled();
});

// A wrong id costs the nearest record around it: in the second row the first entry goes as a
// whole, while the second loses only its `user`. Half a character and the name of an object's
// method are no ids either. Empty places in a list go too, and a page with a `list` of its own
// passes for a list.
test.each([
  ['[{"_id":"a"},{"_id":5},{"_id":null},{},""]', '[{"_id":"a"},{"_id":5},{"_id":null},{},""]'],
  [`{"list":[{"_id":${BAD}},{"_id":"a","user":{"_id":[1]}}]}`, '{"list":[{"_id":"a"}]}'],
  [`{"ids":["a",${BAD},7,"\\ud800"],"users":[{"id":"constructor"},null]}`, '{"ids":["a",7],"users":[]}'],
  ['{"deletedUsers":"a"}', '{"deletedUsers":"a"}'],
  ['{"deletedUsers":{},"deletedUserIds":["constructor"]}', '{"deletedUserIds":[]}'],
  ['{"changedUsers":{"a":{"id":"a","status":1}}}', '{"changedUsers":{"a":{"id":"a","status":1}}}'],
  ['{"list":{},"user":{"sip":5,"users":{"list":[]}}}', '{"user":{"users":{"list":[]}}}'],
  [
    '{"avatar":{"thumbnail":{"nameOnServer":{}},"picture":{"nameOnServer":"p"}}}',
    '{"avatar":{"picture":{"nameOnServer":"p"}}}',
  ],
])('%s goes on as %s', (received, taken) => {
  const value = JSON.parse(received);
  expect([takeIn(value, 'the event x'), JSON.stringify(value)]).toEqual([true, taken]);
  // Wrong fields are gathered during the walk and logged together, so even several of them make
  // one call.
  expect(logged.mock.calls).toHaveLength(received === taken ? 0 : 1);
});

test('no value makes a text or a number of it throw', () => {
  const message = JSON.parse(`{"created":${BAD},"more":[[${BAD}]]}`);
  takeIn(message, 'the event x');
  expect([`${message.created}`, Number(message.created), `${message.more}`]).toEqual([
    '[object Object]',
    Number.NaN,
    '[object Object]',
  ]);
  // `Object.assign` would make an own field "__proto__" the prototype of the copy, whose
  // `toString` would then be the number 3. That is why this field has to go along with the others.
  expect(`${Object.assign({}, message.created)}`).toBe('[object Object]');
});

test('names are read as they look; texts, and the address of a stored file, stay as they are', () => {
  // The character in the middle reverses the direction of reading, so the name would look
  // different from what it holds.
  const name = 'B\u202ene';
  const message = {
    ...{ user: { name }, entities: [{ userName: name }], message: name, users: [name], nerloDocument: { name } },
    ...{ file: { file: { name, originalName: name } }, serviceMessage: { text: name }, mood: { text: name } },
  };
  takeIn(message, 'the event x');
  expect(message).toEqual({
    ...{ user: { name: 'Bne' }, entities: [{ userName: 'Bne' }], message: name, users: ['Bne'] },
    ...{ nerloDocument: { name: 'Bne' }, file: { file: { name, originalName: 'Bne' } } },
    ...{ serviceMessage: { text: 'Bne' }, mood: { text: name } },
  });
});

const ANNA = { type: 1, userId: 'a', userName: 'Anna' };
const BOLD = { type: 8 };

test.each<[string, object[], string, number[][]]>([
  [
    'Hi; ls!',
    [
      { ...ANNA, offset: 2, length: 4 },
      { ...BOLD, offset: 6, length: 1 },
    ],
    'Hi@Anna!',
    [
      [2, 5],
      [7, 1],
    ],
  ],
  [
    'Anna, you',
    [
      { ...BOLD, offset: 2, length: 4 },
      { ...ANNA, offset: 0, length: 4 },
    ],
    '@Anna, you',
    [
      [5, 2],
      [0, 5],
    ],
  ],
  [
    'ab',
    [
      { ...ANNA, offset: 0, length: 2 },
      { ...ANNA, offset: 1, length: 2 },
    ],
    '@Anna',
    [
      [0, 5],
      [5, 0],
    ],
  ],
  [
    'ab',
    [
      { ...ANNA, offset: -1, length: 2 },
      { ...ANNA, offset: 2, length: 1 },
    ],
    'ab',
    [
      [-1, 0],
      [2, 0],
    ],
  ],
  [
    'a',
    [
      { type: 1, userId: 'a', offset: 0, length: 1, shown: 'b' },
      { ...BOLD, offset: 0, length: 1, shown: 'c' },
    ],
    'a',
    [
      [0, 1],
      [0, 1],
    ],
  ],
])('of %j with %j everybody reads %j', (text, entities, read, places) => {
  const message = { message: encryptText(text), entities };
  takeIn({ lastMessage: message }, 'the event x');
  // A changed text is left deciphered and an unchanged one enciphered, so this check needs
  // `decryptText` to give plain text back as it is.
  expect(decryptText(message.message)).toBe(read);
  expect(message.entities.map((entity) => Object.values(_.pick(entity, 'offset', 'length')))).toEqual(places);
});

test('a mention of all reads so', () => {
  // Without a `userId` the mention is of everybody.
  const message = { message: encryptText('ls!'), entities: [{ type: 1, offset: 0, length: 2 }] };
  takeIn(message, 'the event x');
  expect(message.message).toBe(`@${localizationManager.get('all-entities')}!`);
});

test('a mention that reads as it was written changes nothing, and names beyond all measure are not shown', () => {
  const honest = { message: encryptText('@Anna, look'), entities: [{ ...ANNA, offset: 0, length: 5 }] };
  // A copy, because `takeIn` changes what it is given. The enciphered text must stay the same too,
  // not just its meaning.
  const taken = structuredClone(honest);
  takeIn(taken, 'the event x');
  expect(taken).toEqual(honest);

  // Shown in full, these names would make about 500,000 characters out of a text of 1000. Instead
  // the text stays, and every mention ends with length 0.
  const names = Array.from({ length: 1000 }, (_name, offset) => ({
    ...ANNA,
    offset,
    length: 1,
    userName: 'x'.repeat(500),
  }));
  const flood = { message: encryptText('y'.repeat(1000)), entities: names };
  takeIn(flood, 'the event x');
  expect([decryptText(flood.message), flood.entities.find(({ length }) => length > 0)]).toEqual([
    'y'.repeat(1000),
    undefined,
  ]);
});

test('every text can be drawn, and all but a message ends somewhere', () => {
  const long = `e${'\u0301'.repeat(9)}${'x'.repeat(10_000)}`;
  const lengths = { name: 500, userid: 500, ogTitle: 500, description: 5000, text: 5000, ogDescription: 5000 };
  const record: Record<string, string> = {
    message: long,
    ...Object.fromEntries(Object.keys(lengths).map((field) => [field, long])),
  };
  takeIn({ record, list: [long] }, 'the event x');
  // Of the nine accents on the "e" eight stay, and the ninth becomes a space. The length does not
  // change, so the limits can be applied to this text by a plain slice.
  const harmless = long.replace('\u0301x', ' x');
  expect(record).toEqual({
    message: harmless,
    ...Object.fromEntries(Object.entries(lengths).map(([field, length]) => [field, harmless.slice(0, length)])),
  });
});

test('whoever has no name that shows is read by their login, and is never without a name', () => {
  // These characters take up room but draw nothing, so such a name counts as empty. Then `userid`
  // is tried, then `login`. With neither, only a record held by a field for people, such as
  // `user`, gets the text for an unknown user, and others get an empty name.
  const people = [{ name: '\u3164', userid: 'ben' }, { login: 'vera', name: ' ' }, { name: '\u2800' }];
  const message = { user: { _id: 'a', name: '\u3164' }, room: { name: ' ' } };
  takeIn([people, message], 'the event x');
  expect(people.map(({ name }) => name)).toEqual(['ben', 'vera', '']);
  expect(message).toEqual({ user: { _id: 'a', name: localizationManager.get('unknown-user') }, room: { name: '' } });
});

test('the text of a draft is a text', () => {
  // Only the `message` inside the draft must be a text. The outer one is a record and stays.
  const chat = { draftMessage: { message: {}, repliedMessageId: 'a' }, message: { _id: 'a' } };
  takeIn(chat, 'the event x');
  expect(chat).toEqual({ draftMessage: { repliedMessageId: 'a' }, message: { _id: 'a' } });
});

test('a record that is itself wrong is refused, and so is an answer without it', () => {
  const wrong = { _id: {}, code: 1 };
  expect(takeIn(wrong, 'the event x')).toBe(false);
  // The wrong id removes `data` from the body, and an answer that had it and lost it is refused.
  // In the next line only an entry of the list goes, so `data` remains and the answer stands.
  expect(takeInAnswer({ code: 1, data: { _id: {} } }, '/room/1?token=abc')).toBe(false);
  expect(takeInAnswer({ code: 1, data: { list: [{ _id: {} }] } })).toBe(true);
  // The query of an address may hold a token, so it is cut off before the address is logged.
  expect(String(logged.mock.calls)).not.toContain('abc');
});

test('a record deeper than the stack costs itself', () => {
  // The walk stops below depth 50 and drops what lies deeper, so it returns and still reaches
  // `name`.
  const received = { deep: JSON.parse('['.repeat(100_000) + ']'.repeat(100_000)), name: 'a' };
  expect([takeIn(received, 'the event x'), received]).toMatchObject([true, { name: 'a' }]);
});
