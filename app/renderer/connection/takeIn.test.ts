import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { takeIn, takeInAnswer } from './takeIn';

let logged: MockInstance<typeof console.error>;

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

test.each([
  ['[{"_id":"a"},{"_id":5},{"_id":null},{},""]', '[{"_id":"a"},{"_id":5},{"_id":null},{},""]'],
  [`{"list":[{"_id":${BAD}},{"_id":"a","user":{"_id":[1]}}]}`, '{"list":[{"_id":"a"}]}'],
  [`{"ids":["a",${BAD},7,"\\ud800"],"users":[{"id":"constructor"},null]}`, '{"ids":["a",7],"users":[]}'],
  ['{"list":{},"user":{"sip":5,"users":{"list":[]}}}', '{"user":{"users":{"list":[]}}}'],
  [
    '{"avatar":{"thumbnail":{"nameOnServer":{}},"picture":{"nameOnServer":"p"}}}',
    '{"avatar":{"picture":{"nameOnServer":"p"}}}',
  ],
])('%s goes on as %s', (received, taken) => {
  const value = JSON.parse(received);
  expect([takeIn(value, 'the event x'), JSON.stringify(value)]).toEqual([true, taken]);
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
  expect(`${Object.assign({}, message.created)}`).toBe('[object Object]');
});

test('names are read as they look; texts, and the address of a stored file, stay as they are', () => {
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

test('the text of a draft is a text', () => {
  const chat = { draftMessage: { message: {}, repliedMessageId: 'a' }, message: { _id: 'a' } };
  takeIn(chat, 'the event x');
  expect(chat).toEqual({ draftMessage: { repliedMessageId: 'a' }, message: { _id: 'a' } });
});

test('a record that is itself wrong is refused, and so is an answer without it', () => {
  const wrong = { _id: {}, code: 1 };
  expect(takeIn(wrong, 'the event x')).toBe(false);
  expect(takeInAnswer({ code: 1, data: { _id: {} } }, '/room/1?token=abc')).toBe(false);
  expect(takeInAnswer({ code: 1, data: { list: [{ _id: {} }] } })).toBe(true);
  expect(String(logged.mock.calls)).not.toContain('abc');
});

test('a record deeper than the stack costs itself', () => {
  const received = { deep: JSON.parse('['.repeat(100_000) + ']'.repeat(100_000)), name: 'a' };
  expect([takeIn(received, 'the event x'), received]).toMatchObject([true, { name: 'a' }]);
});
