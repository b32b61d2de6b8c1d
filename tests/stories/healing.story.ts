import { setTimeout as pause } from 'node:timers/promises';
import type { Locator } from 'playwright';
import type { LocalServer } from '../../local-server';
import { encipher } from '../../local-server/messages/cipher';
import { expect, type RunningApp, test } from '../support';
import { chatRows, openChat } from '../support/chats';
import { historyOf } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';

test.scoped({ reusesPrograms: true });

interface List {
  rows: Locator;
  /** Makes the entries 1 and 2. What it gives adds 3, deletes 2, and changes 1 where that can be. */
  fill(word: string): Promise<() => unknown>;
  open(): Promise<unknown>;
  close(): Promise<unknown>;
  isChangeable?: boolean;
  /** Where the entries have names of their own. */
  names?: readonly string[];
}

/** By what their entries are called. */
function listsOf(app: RunningApp, { accounts, knobs }: LocalServer): Record<string, List> {
  const [{ id: annaId }, { id: benId, name: bensName }, { id: veraId, name: verasName }, clara] = accounts;
  const { page } = app;

  async function addRoom(name: string): Promise<string> {
    const answer = await knobs.requestAs(veraId, 'POST /room', { name, users: `${annaId},${benId}` });
    return (answer as { room: { _id: string } }).room._id;
  }
  const openRoomOf = async (word: string) => {
    const room = `3-${await addRoom(`About ${word}`)}`;
    await openChat(app, `About ${word}`);
    return room;
  };
  const remove = (id = '') => knobs.emitAs(benId, 'deleteMessage', { messageID: [id], delForAll: true });

  const files = (kind: 'gif' | 'file') => async (word: string) => {
    const room = await openRoomOf(word);
    const send = (number: number) => knobs.sendSample(benId, room, kind, `${word} ${number}`);
    const [, second] = [send(1), send(2)];
    return () => {
      send(3);
      remove(second._id);
    };
  };
  const texts = (isPinned: boolean) => async (word: string) => {
    const room = await openRoomOf(word);
    const link = { entities: [{ type: 3, offset: 0, length: 19 }] };
    const textOf = (entry: string) => `https://example.org ${word} ${entry}`;
    const write = (number: number) => {
      const { _id } = knobs.write(benId, room, textOf(String(number)), link);
      if (isPinned) knobs.pin(veraId, [_id]);
      return _id;
    };
    const [first, second] = [write(1), write(2)];
    return async () => {
      write(3);
      remove(second);
      await knobs.requestAs(benId, `POST /message/update/${first}`, { message: encipher(textOf('1 anew')), ...link });
    };
  };
  const rooms = async (word: string) => {
    const [first, second] = [await addRoom(`${word} 1`), await addRoom(`${word} 2`)];
    return async () => {
      await addRoom(`${word} 3`);
      await knobs.requestAs(veraId, `POST /room/${second}`, { delete: [annaId, benId] });
      // Of two rooms that change within the same millisecond, either may stand first.
      await pause(2);
      await knobs.renameRoom(veraId, first, `${word} 1 anew`);
    };
  };

  const inPanel = (name: RegExp, rows = page.locator('.js-media-messages > li')) => ({
    rows,
    async open() {
      await openInfoPanel(app);
      await page.locator('.info-panel-wrapper').getByRole('button', { name }).click();
    },
    close: () => page.locator('.js-panel-back').click(),
  });
  const withBen = () => openChat(app, bensName);
  return {
    Picture: { ...inPanel(/^Photos/), fill: files('gif') },
    Paper: { ...inPanel(/^Files/), fill: files('file') },
    Link: { ...inPanel(/^Links/), fill: texts(false), isChangeable: true },
    Line: {
      rows: historyOf(app).locator('.message[id]'),
      fill: texts(false),
      open: () => openChat(app, 'About Line'),
      close: withBen,
      isChangeable: true,
    },
    Pin: {
      rows: page.locator('.pinned-drawer'),
      fill: texts(true),
      open: () => app.button('All pinned messages').click(),
      close: () => page.locator('.pinned-drawer').getByRole('button', { name: 'Back' }).click(),
      isChangeable: true,
    },
    Hit: {
      rows: page.locator('.message-search__results'),
      fill: texts(false),
      async open() {
        await app.button('Search in this chat').click();
        await page.getByRole('searchbox', { name: 'Search messages' }).fill('example');
      },
      close: () => app.button('Close the search').click(),
      isChangeable: true,
    },
    Member: {
      ...inPanel(/^Participants/, page.locator('.info-panel-users .js-people')),
      names: [verasName, bensName, clara?.name ?? ''],
      async fill(word) {
        const room = await openRoomOf(word);
        const change = { new: [{ id: clara?.id, status: 0 }], delete: [benId] };
        return () => knobs.requestAs(veraId, `POST /room/${room.slice(2)}`, change);
      },
    },
    Circle: {
      ...inPanel(/^Shared groups/, page.locator('ul.js-shared-chats > li')),
      async fill(word) {
        await withBen();
        return rooms(word);
      },
      isChangeable: true,
    },
    Team: {
      rows: chatRows(app).locator('.js-chat-name'),
      fill: rooms,
      open: () => chatRows(app).first().waitFor(),
      close: () => page.reload(),
      isChangeable: true,
    },
  };
}

test('a list that is open through an outage equals one that is opened anew', async ({ anna, server }) => {
  const { knobs, record, accounts } = server;
  const logins = () => record.events.filter(({ name }) => name === 'login').length;
  knobs.write(accounts[1].id, accounts[0].id, 'Good morning');
  for (const [word, list] of Object.entries(listsOf(anna, server))) {
    const { rows, fill, open, close, isChangeable, names } = list;
    const [first, second, third] = names ?? [1, 2, 3].map((number) => `${word} ${number}`);
    // A photo has its name in no text that shows, and a file has it in several places.
    const shown = async () => {
      const drawn = await rows.evaluateAll((all) => all.map(({ outerHTML }) => outerHTML).join());
      return [...new Set(drawn.match(new RegExp(`(${first}|${second}|${third})( anew)?`, 'g')))];
    };
    const change = await fill(word);
    await open();
    await expect.poll(async () => (await shown()).sort()).toEqual([first, second].sort());

    const loginsBefore = logins();
    knobs.dismissSockets();
    await change();
    expect(logins()).toBe(loginsBefore);
    const expected = [`${first}${isChangeable ? ' anew' : ''}`, third].sort();
    await expect.poll(async () => (await shown()).sort()).toEqual(expected);
    const healed = await shown();
    await close();
    await open();
    await expect.poll(shown).toEqual(healed);
    await close();
  }
});
