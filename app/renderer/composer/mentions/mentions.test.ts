import { type Locator, page } from '@vitest/browser/context';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { offlineManager } from '../../connection/offline';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { composerEachTest, field, heard, keys, menuItem, selectText } from '../testing/composerStage';

const stage = composerEachTest();
const EVERYBODY = 'All participants in the conversation';
const offered = () => [...document.querySelectorAll('.users-list__name')].map(({ textContent }) => textContent);
const active = () => document.querySelector('.users-list__item_hover .users-list__name')?.textContent;

beforeEach(() => expect.poll(() => stage.group.getChatUsers().length).toBe(12));

test('a chosen person replaces the word at the caret, and nobody is offered twice', async () => {
  const [anna, ben] = stage.server.accounts;
  await keys('@OKA @');
  expect([offered().length, offered()[0], offered().includes(anna.name)]).toEqual([12, EVERYBODY, false]);
  await keys('OKA{Enter}@{Enter}@');
  expect(offered()).toHaveLength(10);
  await keys('{Backspace}{Enter}');

  const { roomID } = stage.group;
  expect(stage.sent()).toMatchObject([{ message: `@OKA @${ben.name} @${EVERYBODY}` }]);
  expect(stage.sent()[0]?.entities).toEqual([
    { type: 1, offset: 5, length: 11, userId: ben.id, userName: ben.name, roomID },
    { type: 1, offset: 17, length: 37, userName: EVERYBODY, roomID },
  ]);
  await stage.settle();
});

test.each<[string, 'left' | 'right', () => unknown]>([
  ['typed after a click', 'left', () => keys(', Vera')],
  ['typed after the menu', 'right', () => keys('{Escape}, Vera')],
  ['pasted from the menu', 'right', () => menuItem('Paste').click()],
])('what is %s on a mention stands beside it', async (_name, button, write) => {
  const { name } = stage.server.accounts[1];
  vi.spyOn(navigator.clipboard, 'readText').mockResolvedValue(', Vera');
  await keys('Hi @OKA{Enter}and all');
  await page.getByText(`@${name}`).click({ button });
  await write();
  await expect.poll(() => field().textContent).toBe(`Hi @${name}, Vera and all`);
});

test.each<[string, (mention: Locator) => unknown, string]>([
  ['a double-clicked mention', (mention) => mention.dblClick(), 'Hi Vera and all'],
  ['the text from a mention on', (mention) => mention.click({ modifiers: ['Shift'] }), 'Hi @Ben OkaforVera'],
])('what is typed takes the place of %s', async (_name, mark, text) => {
  await keys('Hi @OKA{Enter}and all');
  await mark(page.getByText('@Ben Okafor'));
  await keys('Vera');
  expect(field().textContent).toBe(text);
});

test('a format for the text before a mention leaves the mention as it is', async () => {
  await keys('Hi @OKA{Enter}{Home}');
  await page.getByText('@Ben Okafor').click({ modifiers: ['Shift'] });
  await keys('{Control>}b{/Control}');
  expect([field().querySelector('b')?.innerHTML, field().textContent]).toEqual(['Hi ', 'Hi @Ben Okafor ']);
});

test('the open list takes the arrows and Escape, and opens again at its word', async () => {
  const closings = heard(eventBus, APP_EVENTS.CLOSE_CURRENT_DIALOG);
  await keys('a @{ArrowUp}');
  expect(active()).toBe(offered().at(-1));
  await keys('{ArrowDown}{Control>}z{/Control}');
  expect([active(), field().textContent]).toEqual([EVERYBODY, 'a @']);
  await keys('{Escape}');
  expect([offered(), closings.mock.calls]).toEqual([[], []]);

  selectText(1, 1);
  await keys('{ArrowRight}');
  await page.getByRole('option', { name: stage.server.accounts[2].name }).click();
  expect([field().textContent, document.activeElement]).toEqual([`a @${stage.server.accounts[2].name} `, field()]);

  stage.open(stage.direct);
  await keys('@');
  expect(offered()).toEqual([]);
});

test('the marked person stays marked when the members are loaded again', async () => {
  await keys('@{ArrowDown}{ArrowDown}');
  const marked = active();
  await new Promise((success) => stage.group.reloadChatUsers({ success }));
  expect([offered()[2], active()]).toEqual([marked, marked]);
});

const EVERYBODY_IN_RUSSIAN = 'Все участники беседы';
test.each([
  ['@ver', EVERYBODY, ['Vera']],
  ['@onv', EVERYBODY, []],
  ['@al', EVERYBODY, ['Galina', EVERYBODY]],
  ['@ник', EVERYBODY_IN_RUSSIAN, ['Никита']],
  ['@се', EVERYBODY_IN_RUSSIAN, ['Всеслав']],
  ['@вс', EVERYBODY_IN_RUSSIAN, ['Всеслав', EVERYBODY_IN_RUSSIAN]],
  ['@', EVERYBODY_IN_RUSSIAN, [EVERYBODY_IN_RUSSIAN, 'Vera', 'Galina', 'Никита', 'Всеслав']],
])('%s finds people first, and everybody only by the beginning of a word of "%s"', async (typed, everybody, names) => {
  vi.spyOn(localizationManager, 'get').mockReturnValue(everybody);
  stage.composer.initEntitiesService(['Vera', 'Galina', 'Никита', 'Всеслав'].map((name) => ({ _id: name, name })));
  await keys(typed);
  expect([offered(), active()]).toEqual([names, names[0]]);
});

test('members who come only now open the list, and go before everybody, who was marked for want of people', async () => {
  const vera = { _id: 'vera', name: 'Vera Allen' };
  stage.composer.initEntitiesService([]);
  await keys('@al');
  expect(active()).toBe(EVERYBODY);
  stage.composer.initEntitiesService([vera]);
  expect(active()).toBe(vera.name);
  stage.composer.initEntitiesService([]);
  await keys('{Backspace}{Backspace}ver');
  expect(offered()).toEqual([]);
  stage.composer.initEntitiesService([vera]);
  expect(offered()).toEqual([vera.name]);
});

describe('Enter behind a name, before the members of a group have come,', () => {
  beforeEach(async () => {
    stage.composer.initEntitiesService([]);
    await stage.server.knobs.hold('/users');
    stage.group.reloadChatUsers();
  });

  test.each<[string, string, string[]]>([
    ['waits for them', '@oka{Enter}', ['@Ben Okafor ']],
    ['and what is typed behind it go on there', 'Hi @oka{Enter}see you{Enter}Soon', ['Hi @Ben Okafor see you', 'Soon']],
    ['sends when it has named nobody', 'See @home{Enter}Bye{Enter}', ['See @home', 'Bye', '']],
    ['is called off by a correction', '@oka{Enter}{Backspace}', ['@ok']],
    ['means a person, and not everybody', '@in{Enter}', ['@Ben Okafor ']],
  ])('%s', async (_case, typed, expected) => {
    await keys(typed);
    expect(stage.sent()).toEqual([]);
    await stage.server.knobs.release();
    await expect.poll(() => [...stage.sent().map(({ message }) => message), field().textContent]).toEqual(expected);
  });

  test.each<[string, () => unknown]>([
    [
      'the network has gone',
      () => {
        offlineManager.handleOffline();
        stage.onClose(offlineManager.handleOnline);
      },
    ],
    [
      'the line has been down for a while',
      () => {
        offlineManager.handleLine(false);
        stage.onClose(() => offlineManager.handleLine(true));
        stage.passSeconds(5);
      },
    ],
    ['their load has failed', () => stage.group.getChatUsers().abortRequest()],
  ])('waits no longer once %s', async (_case, fail) => {
    await keys('@oka{Enter}');
    expect(field().textContent).toBe('@oka');
    fail();
    await expect.poll(() => field().textContent).toBe('');
    await keys('@oka{Enter}');
    expect(field().textContent).toBe('');
    await stage.server.knobs.release();
  });
});

test('a long list comes in pages, finds by login, and holds no telephones', async () => {
  const people = Array.from({ length: 45 }, (_, n) => ({ _id: `p${n}`, name: `<b>${n}`, userid: `crew${n}` }));
  stage.composer.initEntitiesService([{ _id: 'phone', name: 'crew', type: USER_TYPES.PHONE }, ...people]);
  await keys('@CRE');
  expect(offered()).toEqual(people.slice(0, 20).map(({ name }) => name));
  for (const [row, count] of [
    [10, 40],
    [30, 45],
  ] as const) {
    page.getByRole('option').nth(row).element().scrollIntoView();
    await expect.poll(offered).toHaveLength(count);
  }
  await keys('W4');
  expect([offered().length, active()]).toEqual([6, '<b>4']);
  await keys('x');
  expect(offered()).toEqual([]);
});
