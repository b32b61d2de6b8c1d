/*
 * Checks what `buildMessage` makes of the same input under each recipe, both as the payload and as
 * the local copy. The input holds a file, a location and a document at once, so a recipe that let
 * a foreign field through would fail. The remaining cases are a reply to a full message, a reply
 * to one known by its id alone, and a cipher that throws.
 */
import { expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { decryptText } from '../../core/cipher';
import { MessageModel } from '../../records/messages';
import { DOCUMENT, messageAt, person, saying, withFile } from '../../records/messages/messages.fixture';
import { hearDialogs, stageEachTest } from '../../testing';
import { buildMessage } from '..';

const stage = stageEachTest();

const entities = [{ type: 8, offset: 0, length: 2 }];
const location = { lat: 1, lng: 2 };
const { file } = withFile('application/pdf');
const written = { roomID: '3-a', message: 'Hi there', entities, file, location, nerloDocument: DOCUMENT };

test.each([
  ['text', true, { type: 1, senderType: 1, entities }],
  ['contact', true, { type: 1, entities }],
  ['contactMobilePhone', false, { type: 4, entities }],
  ['location', true, { type: 3, senderType: 1, location }],
  ['sticker', false, { type: 5, senderType: 1 }],
  ['file', true, { type: 2, senderType: 1, entities, file }],
  ['nerloDocument', true, { type: 7, senderType: 1, entities, nerloDocument: DOCUMENT }],
] as const)('the payload of a %s holds its own fields and no others', (recipe, isEnciphered, fields) => {
  // The recipes read the user from the session, so this is where the expected `userID` comes from.
  loginUserManager.setUser(person('anna'));
  // The operation count runs on across cases, so it is read from a throwaway message. If that one
  // got 7, the message under test must get 8.
  const before = buildMessage('text', written)?.socket.operationId ?? 0;
  const { socket, local } = buildMessage(recipe, written) ?? {};

  // The strict comparison also rejects keys that are present but undefined, which `toEqual` would
  // overlook.
  expect(socket).toStrictEqual({
    ...{ attributes: { useclient: 'web' }, userID: 'anna', roomID: '3-a', operationId: before + 1 },
    localID: expect.stringMatching(/^_ \w+$/),
    message: isEnciphered ? expect.stringMatching(/^[\da-f]+$/) : 'Hi there',
    ...fields,
  });
  // For the plain recipes this also relies on `decryptText` giving back unchanged a text that was
  // never enciphered.
  expect(decryptText(socket?.message ?? '')).toBe('Hi there');
  // The empty list comes before the spread, so it is expected only where the payload has no
  // entities, as with a location or a sticker.
  expect(local).toMatchObject({
    entities: [],
    ...socket,
    _id: socket?.localID,
    isSending: true,
    user: { _id: 'anna' },
  });
});

test('a reply names its message and carries its file, and only the local copy has the quoted text', () => {
  const replyMessage = new MessageModel(messageAt(1, { ...withFile('application/pdf'), ...saying('The plan') }));
  stage.onClose(() => replyMessage.release());
  const { socket, local } = buildMessage('text', { roomID: '3-a', message: 'Thanks', replyMessage }) ?? {};

  // The type stays 1 although a file is attached, because the file belongs to the quoted message.
  expect(socket).toMatchObject({ type: 1, senderType: 3, repliedMessageId: replyMessage.id, file });
  expect(socket).not.toHaveProperty('repliedMessage');
  expect(local?.repliedMessage).toMatchObject({ _id: replyMessage.id, message: 'The plan' });
});

test('a reply to what is known by its id alone shows no broken quote until its echo comes', () => {
  const replyMessage = new MessageModel({ _id: 'question' });
  // The model has no `type`, so the builder marks the local copy as an original while the payload
  // still says reply.
  const { socket, local } = buildMessage('text', { roomID: '3-a', message: 'Thanks', replyMessage }) ?? {};
  const shown = new MessageModel(local);
  stage.onClose(() => [replyMessage, shown].map((each) => each.release()));

  expect(socket).toMatchObject({ senderType: 3, repliedMessageId: 'question' });
  expect(shown.toJSON()).toMatchObject({ message: 'Thanks', isReply: false });
});

test('when the cipher fails there is no message, and the user is told', () => {
  const alert = vi.fn();
  hearDialogs(alert);
  // The failing encoder makes the cipher fail, and the muted console keeps the expected error out
  // of the test output.
  const spies = [
    vi.spyOn(console, 'error').mockImplementation(() => {}),
    vi.spyOn(TextEncoder.prototype, 'encode').mockImplementation(() => {
      throw new Error('Out of memory');
    }),
  ];
  const message = buildMessage('text', written);
  // Restored before the assertions, so that these run with a working encoder and console.
  for (const spy of spies) spy.mockRestore();

  expect(message).toBeNull();
  expect(alert).toHaveBeenCalledOnce();
});
