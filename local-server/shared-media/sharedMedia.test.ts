/*
 * Checks the shared media routes through a real client: the place of a photo or video among its
 * neighbours, the counters, and the lists in their newer and older forms. Messages are sent one
 * after another and their ids kept, so that expected neighbours and pages can be named by index.
 * Some checks depend on earlier steps, such as a deletion or a change of version.
 */
import { expect, test } from 'vitest';
import { type Client, type Json, startWithPeople } from '../testing';

const idsOf = (messages: Json[]) => messages.map(({ _id }) => _id);

async function send(client: Client, roomID: string, content: object): Promise<string> {
  // A random localID keeps messages with equal content apart.
  const news = await client.emit('sendMessage', { roomID, localID: `_${Math.random()}`, ...content });
  return news.newmessage?.[0]._id;
}

/**
 * Without an argument the MIME type is undefined, which the second test uses for a file of unknown
 * type.
 */
const fileOf = (mimeType?: string) => ({ type: 2, file: { file: { name: 'webdav/files/x', mimeType } } });

test('a photo knows its place among those that the asking user can see', async () => {
  const { anna, ben, yulia, room } = await startWithPeople();
  const ids = [];
  // The video at index 1 is not a photo, so the photos are 0, 2, 3 and 4, and number 3 is the
  // third of four.
  for (const type of ['image/png', 'video/mp4', 'image/gif', 'image/jpeg', 'image/png']) {
    ids.push(await send(anna, room, fileOf(type)));
  }
  // Ben deletes the picture for himself alone. His photos are then 0, 3 and 4, so number 3 becomes
  // the second of three and its older neighbour is 0, while Anna's answer stays as it was.
  await ben.emit('deleteMessage', { messageID: [ids[2]], delForAll: false });

  expect(await anna.ask(`GET /user/media/image/${ids[3]}`)).toMatchObject({
    message: { _id: ids[3] },
    prevImageMessageId: ids[2],
    nextImageMessageId: ids[4],
    position: 3,
    totalCount: 4,
  });
  expect(await ben.ask(`GET /user/media/image/${ids[3]}`)).toMatchObject({
    prevImageMessageId: ids[0],
    position: 2,
    totalCount: 3,
  });
  // The only video has no neighbours, and these come as null rather than being left out.
  expect(await ben.ask(`GET /user/media/video/${ids[1]}`)).toMatchObject({
    prevVideoMessageId: null,
    nextVideoMessageId: null,
    position: 1,
    totalCount: 1,
  });
  // A photo hidden from Ben, a video asked for as a photo and an unknown id get the same empty
  // answer, with no error.
  for (const id of [ids[2], ids[1], 'unknown'])
    expect(await ben.ask(`GET /user/media/image/${id}`)).toEqual({ status: 200 });
  // Yulia may not read the room, and is refused both for a single photo and for the counters.
  for (const path of [`image/${ids[0]}`, `counters/${room}`]) {
    expect(await yulia.ask(`GET /user/media/${path}`)).toEqual({ status: 403 });
  }
});

test('every message is counted and listed under its kinds, newest first, also in the form of older servers', async () => {
  const { anna, knobs, room } = await startWithPeople();
  // Type 3 is the address type in withEntities; the offset and length cover the whole word "text".
  const link = { message: 'text', entities: [{ offset: 0, length: 4, type: 3 }] };
  const files = [
    await send(anna, room, fileOf('application/pdf')),
    await send(anna, room, fileOf()),
    await send(anna, room, { ...fileOf('text/csv'), ...link }),
  ];
  // The third file also carries a link, so it counts under files and links. With the linked text
  // here that makes two links, while the plain message counts nowhere.
  for (const content of [fileOf('audio/mpeg'), { type: 1, ...link }, { type: 1, message: 'plain' }]) {
    await send(anna, room, content);
  }
  expect(await anna.ask(`GET /user/media/counters/${room}`)).toEqual({
    photoCount: 0,
    filesCount: 3,
    audioCount: 1,
    videoCount: 0,
    nerloDocsCount: 0,
    linkCount: 2,
    status: 200,
  });

  // Three files at two to a page: the first page holds the newest two, the second the oldest one.
  const page = (number: number) => anna.ask(`GET /message/list/${room}/media?mediaType=2&page=${number}&size=2`);
  expect(await page(1)).toMatchObject({ list: [{ _id: files[2] }, { _id: files[1] }], totalCount: 3 });
  expect(idsOf((await page(2)).list)).toEqual([files[0]]);

  // From here on the server behaves as an older one, so the checks of the paged route have to come
  // before.
  knobs.setVersion('1.9.0');
  const older = async (path: string) =>
    idsOf((await anna.ask(`GET /message/list/${room}/${path}?type=2&size=2`)).messages);
  expect(await page(1)).toEqual({ status: 404 });
  // The "new" direction returns the latest two with the older one first, while "old" goes back
  // from the given message, newest first.
  expect([await older('0/new'), await older(`${files[2]}/old`)]).toEqual([
    [files[1], files[2]],
    [files[1], files[0]],
  ]);
});
