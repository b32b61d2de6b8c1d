/*
 * Drives a running server as several people at once and checks what each of them is answered, is
 * told and finds in their chat list. The news are read in stages: some calls just clear what has
 * arrived, so that the next one shows what a single step caused. The order of the calls is
 * therefore part of each test. Service messages are compared by their numeric action types.
 */
import { expect, test } from 'vitest';
import { connect, connectGuest, type Json, startWithPeople } from '../testing';

function form(fields: Record<string, string | Blob>): FormData {
  const data = new FormData();
  for (const [name, value] of Object.entries(fields)) data.set(name, value);
  return data;
}

/**
 * Undefined, not an empty list, when no message arrived.
 */
const actionsIn = (news: Record<string, Json[]>) =>
  news.newmessage?.map(({ serviceMessage }) => serviceMessage.actionType);

test('a form makes a channel with roles, phone, link and picture, in which only administrators write', async () => {
  const { server, anna, ben, yulia, knobs } = await startWithPeople();
  // Every value but the file is text, as a form sends it, and the comma at the end of the users
  // must not count as another person.
  const { room } = await anna.ask(
    'POST /room/',
    form({
      name: 'News',
      readOnly: '1',
      supportedCallTypes: 'conference',
      users: `${ben.id},${yulia.id},`,
      administrators: yulia.id,
      extPhones: '[{"name":"Depot","phone":"15550100"}]',
      extLnk: '{"duration":60}',
      file: new Blob(['pixels'], { type: 'image/png' }),
    }),
  );
  // Anna has 3, creator and administrator; Ben has 0; Yulia has 2 as administrator; the phone
  // comes last with 0.
  expect(room.users.map(({ status }: Json) => status)).toEqual([3, 0, 2, 0]);
  // The code of a new link must be noted as a secret.
  expect(server.record.secrets).toContain(room.link.url);
  const picture = await fetch(`${server.address}/api/v2/avatar/room/${room.avatar.thumbnail.nameOnServer}`);
  expect([picture.headers.get('content-type'), await picture.text()]).toEqual(['image/png', 'pixels']);
  // Ben is told of the room first and also gets the message about its creation, because that is
  // posted after he is seated.
  expect(await ben.news()).toMatchObject({
    new_room: [{ conversation: { _id: room._id } }],
    newmessage: [{ serviceMessage: { actionType: 1, text: 'News', userFrom: { name: 'Anna Lindgren' } } }],
  });
  // In a read-only room Yulia may write as administrator, while Ben may not.
  knobs.write(yulia.id, room.roomID, 'Welcome');
  expect(() => knobs.write(ben.id, room.roomID, 'Thanks')).toThrow('read-only');

  // Yulia did not create the room: the administrator's bit is enough to delete it.
  await yulia.ask(`DELETE /room/${room._id}`);
  expect((await ben.news()).room_deleted).toEqual([{ roomID: room.roomID, _id: room._id }]);
  // Unread messages of a deleted room must not stay in the counters.
  expect((await ben.ask('GET /user/missed')).messageCount).toBe(0);
});

test('only the administrator bit gives rights, and a room always keeps somebody who has it', async () => {
  const { anna, ben, yulia, roomId, room } = await startWithPeople();
  expect((await ben.ask(`PUT /room/${roomId}`, { name: 'Mine' })).status).toBe(403);
  // Ben may leave, but naming an administrator takes the rights of one.
  expect((await ben.ask(`POST /room/${roomId}/leave`, { newAdminIds: [yulia.id] })).status).toBe(403);
  // Anna is the only administrator and names no successor.
  expect((await anna.ask(`POST /room/${roomId}/leave`)).status).toBe(400);
  // The status defaults to 0, so this would add Yulia and take the last administrator's role away
  // in one call.
  expect((await anna.ask(`POST /room/${roomId}`, { new: [{ id: yulia.id }], update: [{ id: anna.id }] })).status).toBe(
    400,
  );
  // changeMembers finds the missing administrator only after it has saved and sent. This proves
  // that a refused change leaves no member behind and that its news reach nobody.
  expect([await anna.news(), await yulia.news(), await yulia.chat(room)]).toEqual([{}, {}, undefined]);

  // Anna hands over in one call, which works because the result is what gets checked.
  await anna.ask(`POST /room/${roomId}`, {
    update: [
      { id: ben.id, status: 2 },
      { id: anna.id, status: 0 },
    ],
  });
  // Her status goes from 3 to 1: the creator's bit stays although 0 was sent.
  expect(await anna.ask(`GET /room/${roomId}/user/${anna.id}`)).toMatchObject({
    role: 1,
    isAdmin: false,
    adminCount: 1,
  });
  // The creator's bit alone gives no right to change the room.
  expect((await anna.ask(`PUT /room/${roomId}`, { name: 'Mine' })).status).toBe(403);
  await ben.ask(`PUT /room/${roomId}`, { name: 'Ours' });
  const news = await anna.news();
  expect(news.room_updated?.at(-1)).toMatchObject({ roomID: room, name: 'Ours' });
  // Ben is made administrator (4), Anna's role is revoked (12) and the room is renamed (5).
  expect(actionsIn(news)).toEqual([4, 12, 5]);
});

test('somebody who is added finds only what follows unread; somebody who is removed hears and reads no more', async () => {
  const { anna, ben, yulia, knobs, roomId, room } = await startWithPeople();
  const { _id } = knobs.write(anna.id, room, 'Before');
  // Clears Ben's news, so that the exact list of keys below holds just what his removal caused.
  await ben.news();
  await anna.ask(`POST /room/${roomId}`, { new: [{ id: yulia.id, status: 0 }], delete: [ben.id] });

  expect(await yulia.news()).toMatchObject({
    added_to_chat: [{ roomID: room }],
    room_updated: [{ usersCount: 12, deletedUsers: [ben.id] }],
  });
  // The two unread messages are those about her arrival and Ben's removal. The message written
  // before does not count as unread, nor is she counted among those who have seen it.
  expect([(await yulia.chat(room)).unreadCount, (await yulia.ask(`GET /message/${_id}`)).seenByCount]).toEqual([2, 0]);
  // The members are read again after the removal, so Ben gets no room_updated.
  expect(Object.keys(await ben.news())).toEqual(['room_deleted', 'updateCounters']);
  expect((await ben.ask(`GET /message/${_id}`)).status).toBe(403);
});

test('a room that is closed to guests keeps its messages from them, in the list too', async () => {
  const { server, anna, knobs, roomId, room } = await startWithPeople();
  const guest = await connectGuest(server, server.links.plain);
  expect((await anna.news()).guests_detected).toEqual([{ roomID: room, hasGuests: true }]);
  // A guest cannot be made administrator.
  expect((await anna.ask(`POST /room/${roomId}`, { update: [{ id: guest.id, status: 2 }] })).status).toBe(400);
  // Written while guests may still read, so that the check below shows that closing the room hides
  // earlier messages as well.
  knobs.write(anna.id, room, 'Open');
  await anna.ask(`PUT /room/${roomId}`, { guestMessageAccessForbidden: 1 });
  await guest.news();
  knobs.write(anna.id, room, 'Closed');

  // A closed room stays in the guest's list, but without a last message, unread count or news.
  const { lastMessage, unreadCount } = await guest.chat(room);
  expect([await guest.news(), lastMessage, unreadCount]).toEqual([{}, undefined, 0]);
  expect((await guest.ask(`GET /message/list/${room}/0/new`)).status).toBe(403);
});

// Each row gives a name, whether those who wait are let in, and the request that decides it. The
// last three never answer the requests directly: changing the link settles them.
test.each([
  ['accepted', true, (roomId: string) => [`POST /request/${roomId}/acceptAll`]],
  ['rejected', false, (roomId: string) => [`POST /request/${roomId}/clear`]],
  [
    'freed of approval',
    true,
    (roomId: string, url: string) => [`PUT /room/${roomId}`, { link: { update: { url, byApproveAccess: 0 } } }],
  ],
  ['left without a link', false, (roomId: string, url: string) => [`PUT /room/${roomId}`, { link: { delete: url } }]],
  ['given a new link', false, (roomId: string) => [`PUT /room/${roomId}`, { link: { create: { duration: 0 } } }]],
])('those who ask to join wait until they are %s', async (_how, isAdmitted, requestFor) => {
  const { server, anna } = await startWithPeople();
  const link = server.links.byApproval;
  // Vera administers the room and Anna is not in it. The guest's sign-in with this link already
  // files a request.
  const [vera, guest] = await Promise.all([connect(server, 'vera'), connectGuest(server, link)]);
  const { _id, roomID } = await anna.ask(`GET /room/info/${link}`);
  // An inner user cannot get round the approval by joining directly.
  expect((await anna.ask(`POST /room/join/${link}`)).status).toBe(403);
  await anna.ask(`POST /room/${_id}/request`);
  expect((await guest.chat(roomID)).waitingForJoinApprove).toBe(true);
  expect((await anna.ask(`GET /room/info/${link}`)).joinRequest).toEqual({ status: 'pending' });
  expect((await anna.ask(`GET /message/list/${roomID}/0/new`)).status).toBe(403);
  // Anna asked after the guest, so the latest news is about her and counts two requests.
  expect((await vera.news()).joinRequestCreated?.at(-1)).toMatchObject({ user: { login: 'anna' }, countInRoom: 2 });

  // The cast is needed because the rows produce plain arrays, while the spread has to fit the
  // parameters of ask.
  await vera.ask(...(requestFor(_id, link) as [string, object?]));

  // Both requests are settled in one piece of news, after which nobody waits.
  expect((await vera.news())[isAdmitted ? 'joinRequestsAccepted' : 'joinRequestsRejected']).toMatchObject([
    { countInRoom: 0 },
  ]);
  // Once let in, the guest keeps the chat without the waiting mark; once rejected, the chat is
  // gone from the list.
  expect((await guest.chat(roomID))?.waitingForJoinApprove).toBe(isAdmitted ? false : undefined);
  expect((await anna.ask(`GET /message/list/${roomID}/0/new`)).status).toBe(isAdmitted ? 200 : 403);
  // The last message in this other chat of Anna's tells the outcome: 19 when accepted, 20 when
  // not.
  expect((await anna.chat(`5-${anna.id}`)).lastMessage.serviceMessage.actionType).toBe(isAdmitted ? 19 : 20);
  // Whoever is not let in must never be sent the link.
  expect(Boolean((await anna.news()).room_updated?.some((room) => room.link?.url === link))).toBe(isAdmitted);
});

test('a new link retires the old code', async () => {
  const { server, anna, yulia, roomId, room } = await startWithPeople();
  const { link } = (await anna.ask(`PUT /room/${roomId}`, { link: { create: { duration: 0 } } })).room;
  // The answer is 404, not the 400 of an expired link, because no room has the old code any more.
  expect((await yulia.ask(`POST /room/join/${server.links.plain}`)).status).toBe(404);
  expect((await yulia.ask(`POST /room/join/${link.url}`)).roomID).toBe(room);
  // Yulia's joining by link (11) is the only service message: changing the link writes none.
  expect(actionsIn(await anna.news())).toEqual([11]);
});
