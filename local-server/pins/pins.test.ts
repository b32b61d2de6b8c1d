/*
 * Plays the pin events and the pinned list through several signed-in clients and compares what
 * each one hears and sees. The scenes cover pins for all beside private ones, the deletion of a
 * pinned message, and a channel where a plain member may not pin.
 */
import { expect, test } from 'vitest';
import { type Client, type Json, startWithPeople } from '../testing';

const wish = (ids: string[], pinForAll: boolean, notifyOthers = false) => ({ ids, pinForAll, notifyOthers });

async function startWithThreeMessages() {
  const scene = await startWithPeople();
  const write = (text: string) => scene.knobs.write(scene.anna.id, scene.room, text)._id;
  const ids = [write('One'), write('Two'), write('Three')] as const;
  // Takes the news of the three writings away, so that later checks meet only what the pins cause.
  await Promise.all([scene.anna.news(), scene.ben.news()]);
  const listOf = async (reader: Client) =>
    (await reader.ask(`GET /message/list/pinned/${scene.room}/short`)).list.map((pin: Json) => [pin._id, pin.serial]);
  return { ...scene, ids, listOf };
}

test('each reader has the pins for all and their own, numbered by the age of the message', async () => {
  const { anna, ben, room, ids, listOf } = await startWithThreeMessages();
  const [one, two, three] = ids;
  await anna.emit('pinMessages', wish([three, one], true));
  expect(await ben.news()).toEqual({ messagesPinned: [{ chatId: room, ids: [three, one], pinnedForAll: 1 }] });
  await ben.emit('pinMessages', wish([two], false, true));
  // Ben's private pin reaches Anna neither as an event nor as a notice, although he asked to
  // notify others. Pinning the first message again is silent too.
  expect([await anna.news(), await anna.emit('pinMessages', wish([one], true, true))]).toEqual([{}, {}]);

  // Serials count within the reader's own list from the oldest message: One is 1 and Three is 2,
  // since Two is pinned for Ben only.
  expect(await listOf(anna)).toEqual([
    [three, 2],
    [one, 1],
  ]);
  // Ben's list holds all three messages, so Two comes second in it.
  expect(await ben.ask(`GET /message/${two}?for=pin`)).toMatchObject({ serial: 2, pinnedForSelf: 1, entities: [] });

  // Anna has nothing left and hears the short event. Ben keeps Two, so he gets the ids that went.
  expect(await anna.emit('unpinAllMessages', { chatId: room })).toEqual({ unpinnedAllMessages: [{ chatId: room }] });
  expect(await ben.news()).toEqual({ messagesUnpinned: [{ chatId: room, ids: [three, one] }] });
  expect(await listOf(ben)).toEqual([[two, 1]]);
});

// With true Anna deletes her message for everybody; with false Ben deletes it for himself only.
// His list loses the pin either way.
test.each([true, false])('a deleted message leaves the list and its notice, for all: %s', async (delForAll) => {
  const { anna, ben, room, ids, listOf } = await startWithThreeMessages();
  const [notice] = (await anna.emit('pinMessages', wish([ids[0]], true, true))).newmessage ?? [];
  expect(notice.serviceMessage).toMatchObject({ actionType: 22, message: { _id: ids[0], type: 1, isDeleted: 0 } });

  const deletion = await (delForAll ? anna : ben).emit('deleteMessage', { messageID: [ids[0]], delForAll });
  expect(deletion.messagesUnpinned).toEqual([{ chatId: room, ids: [ids[0]] }]);
  expect(await listOf(ben)).toEqual([]);
  const pinned = async (reader: Client) => (await reader.ask(`GET /message/${notice._id}`)).serviceMessage.message;
  expect(await pinned(ben)).toEqual({ _id: ids[0], isDeleted: 1 });
  // Anna's view of the notice changes only when the deletion was for all: 1 then, 0 otherwise.
  expect(await pinned(anna)).toMatchObject({ isDeleted: Number(delForAll) });
});

test('in a channel only an administrator pins and unpins', async () => {
  const { anna, ben, knobs } = await startWithPeople();
  const room = `3-${(await anna.ask('POST /room/', { name: 'News', users: ben.id, readOnly: 1 })).room._id}`;
  const { _id: messageId } = knobs.write(anna.id, room, 'Hear ye');
  expect((await ben.emit('pinMessages', wish([messageId], true))).socketerror).toMatchObject([
    { command: 'pinMessages' },
  ]);
  knobs.pin(anna.id, [messageId]);
  // Neither attempt of Ben's may remove Anna's pin, which the list below still shows.
  await ben.emit('unpinMessage', { messageId });
  await ben.emit('unpinAllMessages', { chatId: room });
  expect((await ben.ask(`GET /message/list/pinned/${room}`)).list).toMatchObject([{ pinnedForAll: 1 }]);
});
