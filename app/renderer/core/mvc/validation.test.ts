/*
 * Checks the validation rules through Backbone's own `isValid` and `save`, including the message
 * that listeners receive.
 */
import Backbone from 'backbone';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { Model } from '.';

stageEachTest();

@Model({
  validation: {
    name: { required: true, maxLength: 5, messageKey: 'create-room-warning-message' },
    code: { minLength: 3 },
  },
})
class Room extends Backbone.Model {}

// A missing `code` passes because it isn't required, while "12" fails for having 2 of at least 3
// characters. "abcde" just fits the limit of 5.
test.each([
  [{ name: 'abcde' }, []],
  [{ name: 'a', code: '123' }, []],
  [{}, ['name']],
  [{ name: '  ' }, ['name']],
  [{ name: 'abcdef', code: '12' }, ['name', 'code']],
])('%j breaks the rules of %j', (attributes, broken) => {
  const room = new Room(attributes);
  expect([room.isValid(), Object.keys(room.validationError ?? {})]).toEqual([broken.length === 0, broken]);
});

test('an invalid record is not sent, and its listeners learn which field is wrong and why', () => {
  const room = new Room({ name: 'Sales' });
  const send = vi.spyOn(room, 'sync').mockReturnValue({} as JQueryXHR);
  const onInvalid = vi.fn();
  room.on('validated:invalid', onInvalid);

  expect(room.save({ name: '' })).toBe(false);

  expect(send).not.toHaveBeenCalled();
  expect(onInvalid).toHaveBeenCalledExactlyOnceWith(room, { name: 'Group name must contain at least one character' });
  // The refused save never changed the model, so the name is still "Sales" and this one goes
  // through.
  room.save();
  expect(send).toHaveBeenCalledOnce();
});
