/*
 * Checks reactions as clients meet them: the counts, whose they are, and who hears of a change.
 * Two further scenes cover a room where they are switched off and the time at which a message
 * counts as read.
 */
import { expect, test } from 'vitest';
import { startWithPeople } from '../testing';

test('a reaction counts once a person, is each reader’s own or not, and goes with its last giver', async () => {
  const { anna, ben, yulia, knobs, room } = await startWithPeople();
  const messageId = knobs.write(ben.id, room, 'Done')._id;
  // The first entry of the catalogue is the thumb that the event below must show.
  const toggle = { messageId, reactionId: (await anna.ask('GET /reactions?page=1&size=5')).list[0]._id };
  const shownTo = async (reader: typeof anna) => (await reader.ask(`GET /message/${messageId}`)).reactions;

  expect((await anna.emit('add_reaction', toggle)).reactions_changed).toMatchObject([
    { roomId: room, messages: [{ messageId, reactions: [{ emoji: '👍', count: 1, add: [anna.id], del: [] }] }] },
  ]);
  // Giving the same reaction twice adds no row, so not even Anna hears of it.
  expect(await anna.emit('add_reaction', toggle)).toEqual({});
  expect(await shownTo(anna)).toMatchObject([{ count: 1, myReaction: true }]);
  expect(await shownTo(ben)).toMatchObject([{ count: 1, myReaction: false }]);
  expect(await yulia.news()).toEqual({});

  // Ben never gave this one. Taking it back touches only his own rows, so Anna's stays.
  await ben.emit('delete_reaction', toggle);
  expect(await shownTo(anna)).toHaveLength(1);
  await anna.emit('delete_reaction', toggle);
  // With the last giver gone the field is absent, not an empty list.
  expect(await shownTo(anna)).toBeUndefined();
});

test('a room without reactions refuses them', async () => {
  const { anna, ben, knobs, room, roomId } = await startWithPeople();
  const messageId = knobs.write(ben.id, room, 'Done')._id;
  await anna.ask(`PUT /room/${roomId}`, { allowReactions: 0 });
  expect(() => knobs.react(anna.id, messageId, '👍')).toThrow('No reactions here');
});

test('a reader’s time is that of the mark which first passed the message', async () => {
  const { anna, ben, knobs, room } = await startWithPeople();
  const first = knobs.write(anna.id, room, 'One');
  // One hour in milliseconds. Ben thus reads the first message after one hour and the second after
  // two.
  knobs.advanceClock(3_600_000);
  knobs.read(ben.id, room);
  const second = knobs.write(anna.id, room, 'Two');
  knobs.advanceClock(3_600_000);
  knobs.read(ben.id, room);

  const hoursUntilRead = async ({ _id }: { _id: string }) => {
    const { list } = await anna.ask(`GET /message/${_id}/seenby?page=1&size=50`);
    expect(list).toMatchObject([{ _id: ben.id }]);
    // Both times are measured from the writing of the first message. A result of 1 for it shows
    // that Ben's later reading did not move its time.
    return Math.round((list[0].messageReadAt - first.created) / 3_600_000);
  };
  expect([await hoursUntilRead(first), await hoursUntilRead(second)]).toEqual([1, 2]);
});
