import { expect, test } from 'vitest';
import { startWithPeople } from '../testing';

test('forwards keep their order and their first author, lose their quote, and arrive once', async () => {
  const { knobs, anna, ben, room, pair } = await startWithPeople();
  const first = knobs.write(ben.id, room, 'First');
  const second = knobs.write(anna.id, room, 'Second', { repliedMessageId: first._id });
  const forward = { roomID: pair, messageId: [first._id, second._id], localID: ['_a', '_b'] };
  await ben.news();

  await anna.emit('forwardMessage', forward);
  await anna.emit('forwardMessage', forward);
  const { newmessage: copies = [] } = await ben.news();
  expect(copies).toMatchObject(
    [first, second].map(({ message, userID, created }) => ({
      ...{ roomID: pair, userID: anna.id, senderType: 2, message },
      ...{ forwardFromUser: { _id: userID }, forwardFromCreatedAt: created },
    })),
  );
  expect(copies[1]).not.toHaveProperty('repliedMessageId');

  const again = await ben.emit('forwardMessage', { roomID: room, messageId: [copies[0]._id], localID: ['_c'] });
  expect(again.newmessage).toMatchObject([{ forwardFromUserId: ben.id, forwardFromCreatedAt: first.created }]);
});

test('one message that the sender may not see refuses the whole forward', async () => {
  const { knobs, anna, ben, yulia, room, pair } = await startWithPeople();
  const messageId = [knobs.write(ben.id, room, 'Open')._id, knobs.write(ben.id, yulia.id, 'Private')._id];
  await Promise.all([anna.news(), ben.news()]);

  expect(await anna.emit('forwardMessage', { roomID: pair, messageId, localID: ['_a', '_b'] })).toHaveProperty(
    'socketerror',
  );
  expect(await ben.news()).toEqual({});
});
