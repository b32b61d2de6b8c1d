/*
 * Drives a server through test accounts: emit sends a socket event and gives back what the sender
 * hears, ask makes an HTTP request, and news hands over what an account has heard and starts
 * afresh. The knobs act on the server directly, to write messages, move the clock or lose events.
 * Steps within a test build on each other, so an added call of news can take away events that a
 * later check waits for.
 */
import { expect, test } from 'vitest';
import { type Json, startWithPeople } from '../testing';
import { decipher } from './cipher';

const idsOf = (messages: Json[]) => messages.map(({ _id }) => _id);

test('a message reaches both sides once; its repeat is only echoed, and never comes back from deletion', async () => {
  const { anna, ben, yulia, pair } = await startWithPeople();
  const sent = { type: 1, roomID: pair, message: 'abc', localID: '_ 1', userID: ben.id };
  const [echo] = (await anna.emit('sendMessage', sent)).newmessage ?? [];
  // The payload's userID names the other side, yet the echo carries the sender's: the author comes
  // from the connection, not from the payload.
  expect(echo).toMatchObject({ ...sent, userID: anna.id, mentionedUserId: null, seenByCount: 0, entities: [] });
  expect(await anna.emit('sendMessage', sent)).toEqual({ newmessage: [echo] });
  // One entry, although the message was sent twice: toMatchObject also compares the length of
  // arrays, so a repeat that reached the receiver would fail here.
  expect(await ben.news()).toMatchObject({
    newmessage: [{ _id: echo._id, senderChat: { name: 'Anna Lindgren' }, muted: false }],
    updateCounters: [{ historyUnreadCount: 1, messageUnreadCount: 1 }],
  });
  expect(await yulia.news()).toEqual({});
  // The same localID from another author is a new message, since repeats are looked up by author
  // and localID together.
  expect((await ben.emit('sendMessage', sent)).newmessage?.[0]._id).not.toBe(echo._id);

  await anna.emit('deleteMessage', { messageID: [echo._id], delForAll: true });
  // The deleted message is still found by its localID, so the sender hears of the deletion again
  // instead of getting a new message.
  expect(await anna.emit('sendMessage', sent)).toMatchObject({ message_deleted: [[{ messageID: echo._id }]] });
  expect((await anna.ask(`GET /message/list/${pair}/0/new`)).messages).toMatchObject([{ userID: ben.id }]);
});

test('more formats than a composer can make are refused', async () => {
  const { anna, pair } = await startWithPeople();
  const bold = (offset: number, length: number) => ({ type: 8, offset, length });
  const send = async (localID: string, entities: object[]) =>
    Object.keys(await anna.emit('sendMessage', { type: 1, roomID: pair, message: 'abcd', localID, entities }));

  // Ranges of one type may touch, as 0 to 2 and 2 to 4 do, and a range of another type may lie
  // over both. Their order in the array does not matter.
  expect(await send('_ 1', [bold(2, 2), { ...bold(0, 4), type: 9 }, bold(0, 2)])).toContain('newmessage');
  // Both have type 8, and 1 to 3 lies inside 0 to 4.
  expect(await send('_ 2', [bold(1, 2), bold(0, 4)])).toEqual(['socketerror']);
  expect(
    await send(
      '_ 3',
      Array.from({ length: 2001 }, (_, index) => bold(index, 1)),
    ),
  ).toEqual(['socketerror']);
});

test('texts that no client could draw are refused, as far as they come readable', async () => {
  const { anna, pair } = await startWithPeople();
  // One letter followed by combining accents, which are all drawn on that letter.
  const marks = (count: number) => `a${'\u0301'.repeat(count)}`;
  const send = async (count: number) =>
    Object.keys(
      await anna.emit('sendMessage', { type: 1, roomID: pair, message: marks(count), localID: `_ ${count}` }),
    );
  const describe = async (count: number) =>
    (await anna.ask('POST /user/profile', { description: marks(count) })).status;

  // Eight accents pass and nine do not. The profile text has the same bound, but answers with
  // status 400 where the socket sends socketerror.
  expect(await send(8)).toContain('newmessage');
  expect(await send(9)).toEqual(['socketerror']);
  expect([await describe(8), await describe(9)]).toEqual([200, 400]);
});

test('pages leave out their anchor, and "around" reaches 26 to each side, also of a deleted message', async () => {
  const { anna, ben, knobs, room } = await startWithPeople();
  const ids = Array.from({ length: 120 }, (_, index) => {
    // From index 70 on, the clock is an hour behind. The pages below still follow the order of
    // writing, so ids have to keep rising when the time goes back.
    if (index === 70) knobs.advanceClock(-3_600_000);
    return knobs.write(ben.id, room, `Line ${index}`)._id;
  });
  const page = async (anchor: string | undefined, direction: string) =>
    idsOf((await anna.ask(`GET /message/list/${room}/${anchor}/${direction}?size=51`)).messages);

  // A page of 51 out of 120 lines begins at index 69.
  expect(await page('0', 'new')).toEqual(ids.slice(69));
  expect(await page('0', 'old')).toEqual(ids.slice(69).reverse());
  expect(await page(ids[10], 'new')).toEqual(ids.slice(11, 62));
  expect(await page(ids[10], 'old')).toEqual(ids.slice(0, 10).reverse());
  // 60 less 26 is 34, and 60 plus 26 is 86, the last index in the slice: 53 messages for a size of
  // 51.
  expect(await page(ids[60], 'around')).toEqual(ids.slice(34, 87));
  // Deleted for one account alone, which is why the author can still fetch it at the end.
  await anna.emit('deleteMessage', { messageID: [ids[60]], delForAll: false });
  expect(await page(ids[60], 'around')).toEqual([...ids.slice(34, 60), ...ids.slice(61, 87)]);
  expect((await ben.ask(`GET /message/${ids[60]}`)).status).toBe(200);
});

test('a read mark lowers the counts, never goes back, and names to each author their own newest message', async () => {
  const { server, anna, ben, knobs, room } = await startWithPeople();
  const vera = server.accounts[2].id;
  const mention = { entities: [{ type: 1, offset: 0, length: 4, userId: anna.id }] };
  const first = knobs.write(ben.id, room, 'Anna?', mention)._id;
  const second = knobs.write(vera, room, 'She is away')._id;
  const third = knobs.write(vera, room, 'Anna?', mention)._id;
  expect(idsOf((await anna.ask(`GET /message/${room}/unreadmentions`)).list)).toEqual([first, third]);
  // Clears what both have heard so far, so that the exact comparisons below see only the effects
  // of reading.
  await Promise.all([anna.news(), ben.news()]);

  // The third message stays unread and mentions the reader, which makes one in both counts.
  const own = { roomID: room, maxMessageId: second, unreadCount: 1, unreadMentionsCount: 1 };
  expect((await anna.emit('read_message', { maxMessageId: second })).read_message).toEqual([own]);
  expect((await anna.emit('read_message', { maxMessageId: first })).read_message).toEqual([own]);
  // The mark stands at the second message, but somebody else wrote that one, so this author hears
  // of the first. There is a single event, because the attempt to step back told no author.
  expect(await ben.news()).toEqual({ read_message: [{ roomID: room, maxMessageId: first }] });
  // The author of the second message is not counted: writing while the first was unread did not
  // move their mark.
  expect((await ben.ask(`GET /message/${first}`)).seenByCount).toBe(1);

  knobs.write(anna.id, room, 'Writing is not reading');
  expect(await anna.chat(room)).toMatchObject({
    unreadCount: 1,
    lastReadMessageId: second,
    lastOutgoingMessageSeenBy: 0,
  });
});

test('only the author edits; author or administrator delete for all, and replies then lose their quote', async () => {
  const { anna, ben, knobs, room } = await startWithPeople();
  const bens = knobs.write(ben.id, room, 'Secret')._id;
  const annas = knobs.write(anna.id, room, 'Really?', { repliedMessageId: bens });
  // This text has to be deciphered, while the edit below goes in and comes out as plain text.
  expect(decipher(annas.repliedMessage?.message ?? '')).toBe('Secret');

  expect((await anna.ask(`POST /message/update/${bens}`, { message: 'forged' })).status).toBe(403);
  expect((await ben.ask(`POST /message/update/${bens}`, { message: 'Edited' })).lastUpdated).toBeGreaterThan(0);
  expect((await anna.news()).updatemessages).toMatchObject([{ source: 'edit', messageList: [{ message: 'Edited' }] }]);

  // One of the two messages is not the sender's own, and the whole request fails: the other one is
  // still there for the next deletion.
  const refused = await ben.emit('deleteMessage', { messageID: [bens, annas._id], delForAll: true });
  expect([refused.socketerror, refused.message_deleted]).toEqual([
    [{ code: 4100002, command: 'deleteMessage' }],
    undefined,
  ]);
  // The deleted message was the only unread one, so both counters fall to zero.
  expect((await anna.emit('deleteMessage', { messageID: [bens], delForAll: true })).updateCounters).toEqual([
    { historyUnreadCount: 0, messageUnreadCount: 0 },
  ]);
  const heard = await ben.news();
  expect(heard).toMatchObject({
    message_deleted: [[{ _id: bens, messageID: bens, roomID: room }]],
    updatemessages: [{ source: 'replied_id_changed', messageList: [{ _id: annas._id, repliedMessageId: null }] }],
  });
  // Searches everything that was heard, so neither the deletion nor the changed reply may carry
  // the deleted text along.
  expect(JSON.stringify(heard)).not.toContain('Edited');
});

test("a reply or a draft is no way to read another chat's message", async () => {
  const { anna, ben, yulia, knobs, room } = await startWithPeople();
  const { _id } = knobs.write(ben.id, room, 'Members only');
  expect(() => knobs.write(yulia.id, anna.id, 'Hm', { repliedMessageId: _id })).toThrow('No such message');
  const draftMessage = { message: 'Hm', repliedMessageId: _id, forwardMessageId: [_id] };
  const { draft_self } = await yulia.emit('draft', { roomID: `4-${yulia.id}`, draftMessage });
  // The ids come back as the client sent them, but with no quoted text, and the list of forwarded
  // messages stays empty.
  expect(draft_self?.[0].draftMessage).toEqual({ ...draftMessage, forwardMessage: [] });
});

test('a draft lists its chat for its author alone, and the sent text ends it', async () => {
  const { anna, ben, knobs, pair } = await startWithPeople();
  await anna.emit('draft', { roomID: pair, draftMessage: { message: 'Half a tho' } });
  await anna.emit('sendtyping', { roomID: pair, type: 1 });
  expect((await anna.chat(pair)).draftMessage).toEqual({ message: 'Half a tho' });
  expect(await ben.chat(pair)).toBeUndefined();
  // The other side has no entry for this chat yet and hears the typing all the same, because
  // sendAction adds chatId to the online readers.
  expect(await ben.news()).toMatchObject({ history_action: [{ roomID: pair, userId: anna.id, command: 'start' }] });

  const { created } = knobs.write(anna.id, ben.id, 'A whole thought');
  // The update carries the time of the message itself, not a later one from when the draft was
  // ended.
  expect((await anna.news()).draft_self).toEqual([{ roomID: pair, draftMessage: null, lastUpdate: created }]);
});

test('a swallowed message is not stored, and one whose echo is withheld is', async () => {
  const { anna, ben, knobs, room } = await startWithPeople();
  const send = (localID: string) => anna.emit('sendMessage', { type: 1, roomID: room, message: 'abc', localID });
  knobs.swallowNext('sendMessage');
  knobs.withholdNext('newmessage', anna.id);
  // The sender sees no echo in either case; what the other member hears tells the two apart.
  expect([(await send('lost')).newmessage, (await send('unconfirmed')).newmessage]).toEqual([undefined, undefined]);
  expect((await ben.news()).newmessage).toMatchObject([{ localID: 'unconfirmed' }]);
});

test('when told to, somebody without a window reads, types and answers once; somebody with one does not, nor after its line is cut', async () => {
  const { server, anna, ben, yulia, knobs } = await startWithPeople();
  const vera = server.accounts[2].id;
  knobs.letPeopleAnswer();
  yulia.leave();
  // The server learns of the closed connection a little later. Without this wait, the next message
  // could still find the account online.
  await expect.poll(() => server.state.lines.isOnline(yulia.id)).toBe(false);
  knobs.write(anna.id, yulia.id, 'Hello');
  knobs.write(anna.id, ben.id, 'Hello');
  knobs.write(anna.id, vera, 'Привет!');
  const { roomID } = knobs.write(anna.id, vera, 'Успеем к пятнице?');

  // The one unread message is the answer, which shows that it has arrived before news is read.
  await expect.poll(async () => (await anna.chat(roomID)).unreadCount, { timeout: 10_000 }).toBe(1);
  const heard = await anna.news();
  const answers = heard.newmessage?.filter(({ userID }) => userID !== anna.id) ?? [];
  // Two messages went to the same account, and one answer came back, beginning with a Russian
  // capital letter like the messages themselves.
  expect(answers.map(({ userID, message }) => [userID, decipher(message)])).toEqual([
    [vera, expect.stringMatching(/^[А-Я]/)],
  ]);
  expect(heard.history_action?.map(({ command }) => command)).toEqual(['start', 'stop']);
  expect(heard.read_message).toMatchObject([{ roomID }]);
});
