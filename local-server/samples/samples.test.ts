import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { decipher } from '../messages/cipher';
import { type Client, connect, folderForTest, type Json, startForTest } from '../testing';

const chatsOf = async (client: Client): Promise<Json[]> => (await client.ask('GET /user/history/1')).list;
const titleOf = ({ room, user }: Json) => (room ?? user)?.name;

test.each(['00:05', '23:55'])("Anna's list has a chat in every state, none of the future, at %s", async (time) => {
  const server = await startForTest();
  server.knobs.setClock(new Date(`2026-03-10T${time}`).getTime());
  server.knobs.addSamples();
  const anna = await connect(server, 'anna');
  const chats = await chatsOf(anna);
  const titles = (fits: (chat: Json) => unknown) => chats.filter(fits).map(titleOf).sort();

  expect({
    pinned: titles((chat) => chat.pinned),
    muted: titles((chat) => chat.isMuted && chat.unreadCount),
    mentioned: titles((chat) => chat.unreadMentionsCount),
    farBehind: titles((chat) => chat.unreadCount === 120),
    draft: titles((chat) => chat.draftMessage),
    channels: chats.filter((chat) => chat.isReadOnly).map(({ room }) => room.userStatus),
    guests: titles((chat) => chat.room?.hasGuests),
    waiting: titles((chat) => chat.waitingForJoinApprove),
    mobileOnly: titles((chat) => chat.room?.mobileOnlyMessageAccess),
    kinds: new Set(chats.map((chat) => chat.chatType)),
    lastMessages: new Set(chats.flatMap((chat) => chat.lastMessage?.type ?? [])),
  }).toEqual({
    pinned: ['Ben Okafor', 'Weekly sync'],
    muted: ['Кухня', 'Олег Тихонов'],
    mentioned: ['Spring release'],
    farBehind: ['Support desk'],
    draft: ['Вера Соколова'],
    channels: [0, 3],
    guests: ['Harbour Books', 'Town hall'],
    waiting: ['Совет по архитектуре'],
    mobileOnly: ['Salary review'],
    kinds: new Set([1, 3, 4, 5]),
    lastMessages: new Set([1, 2, 3, 4, 5, 6, 7]),
  });
  const club = chats.find((chat) => titleOf(chat) === 'Running club');
  expect((await anna.ask(`GET /request/list/room/${club.chatId}?size=50`)).list).toHaveLength(15);
  const fair = chats.find((chat) => titleOf(chat) === 'Book fair');
  expect(await anna.ask(`GET /user/media/counters/${fair.roomID}`)).toMatchObject({ linkCount: 3 });

  const newest = Math.max(...chats.map(({ lastUpdate }) => lastUpdate));
  expect(Math.floor((server.state.now() - newest) / (15 * 60_000))).toBe(0);
});

test('a server for people begins with the samples, once, keeps what is written, and stores no message in the clear', async () => {
  const folder = folderForTest();
  const first = await startForTest({ folder, isDemo: true });
  const [{ id }] = first.accounts;
  first.knobs.write(id, id, 'Buy lightbulbs');
  const outline = (chats: Json[]) => chats.map((chat) => [chat.roomID, chat.lastMessage, chat.unreadCount]);
  const before = await chatsOf(await connect(first, 'anna'));
  await first.close();

  const second = await startForTest({ folder, isDemo: true });
  expect(outline(await chatsOf(await connect(second, 'anna')))).toEqual(outline(before));
  expect(before.map(({ lastMessage }) => decipher(lastMessage?.message ?? ''))).toEqual(
    expect.arrayContaining(['Buy lightbulbs', 'Coffee first?']),
  );
  const { name, size } = before.find(({ lastMessage }) => lastMessage?.file).lastMessage.file.file;
  expect((await (await fetch(`${second.address}/api/v2/file/${name}`)).blob()).size).toBe(size);
  const stored = readdirSync(folder).filter((file) => file.startsWith('server.db'));
  expect(stored.map((file) => readFileSync(join(folder, file), 'utf8')).join()).not.toMatch(/lightbulbs|Coffee first/);
});

test('sample people answer on a server for people, and never on one for tests', async () => {
  const servers = [await startForTest({ isDemo: true }), await startForTest()];
  servers[1]?.knobs.addSamples();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const rooms = servers.map(({ knobs, accounts }) => knobs.write(accounts[0].id, accounts[1].id, 'Ready?').roomID);
  vi.advanceTimersByTime(60_000);
  vi.useRealTimers();

  const lastAuthors = servers.map(async (server, index) => {
    const chat = await (await connect(server, 'anna')).chat(rooms[index] as string);
    return chat.lastMessage.user.name;
  });
  expect(await Promise.all(lastAuthors)).toEqual(['Ben Okafor', 'Anna Lindgren']);
});
