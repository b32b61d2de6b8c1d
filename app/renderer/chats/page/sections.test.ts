/*
 * Switches the rendered chats page between its chats and contacts tabs and checks that a list
 * comes back at once with its earlier rows, and only afterwards takes over what the server
 * answers. The tests share `view`, made anew before each of them and 650 pixels high. The stage's
 * knobs hold an answer back and release it later, so what stands there before the answer can be
 * told from what the answer brings.
 */
import { beforeEach, expect, test } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import type { ChatAttributes } from '../../records/chats';
import { ChatContentView } from '..';
import { activeNames, chatsStageEachTest, names, nextFrame, row, rowElement, rows } from '../testing/chatsStage';

const stage = chatsStageEachTest({ hasSamples: true });
const shownChat = () => channel('chats-channel').request(APP_EVENTS.CHAT_MODEL);
const list = () => document.querySelector('.contacts .js-scroll') as HTMLElement;
/**
 * A row without the counter element gives NaN, an empty counter gives 0.
 */
const unreadOf = (name: string) => Number(rowElement(name).querySelector('.js-contact-notification')?.textContent);

let view: ChatContentView;

async function goToContacts(): Promise<void> {
  view.render({ activeTab: 'contacts' });
  await expect.poll(() => rows().length).toBeGreaterThan(0);
}

beforeEach(async () => {
  view = stage.show(new ChatContentView());
  view.$el.css('height', 650);
  await row('Clara Mendes');
  await nextFrame();
});

test('back from another section the chats stand there as they are now, however slow the server is', async () => {
  const { accounts, knobs } = stage.server;
  const [anna, ben] = accounts;
  const { list: entries } = (await knobs.requestAs(anna.id, 'GET /user/history/1')) as { list: ChatAttributes[] };
  const clara = entries.find(({ user }) => user?.name === 'Clara Mendes');
  await (await row('Weekly sync')).click();
  const [before, unread, open] = [names(), unreadOf('Ben Okafor'), shownChat()];

  await goToContacts();
  // The promise has to exist before the write, or the event could pass before anyone listens.
  const arrival = new Promise((resolve) => eventBus.once(APP_EVENTS.NEW_MESSAGE, resolve));
  await knobs.write(ben.id, anna.id, 'One more thing');
  await arrival;
  // Without its `history_deleted` event the page does not learn of the deletion, so Clara's row
  // stays until the held list is released.
  await knobs.withholdNext('history_deleted');
  await knobs.requestAs(anna.id, `DELETE /history/${clara?.roomID}`);
  await knobs.hold('/user/history/1');
  view.render({ activeTab: 'chats' });
  await nextFrame();

  // Read while the request is still held: the order is the old one, and Ben's counter has gone up
  // by the one message that came during the contacts section.
  expect([names(), unreadOf('Ben Okafor'), activeNames()]).toEqual([before, unread + 1, ['Weekly sync']]);
  expect([shownChat() === open, list().querySelector('[aria-busy]')]).toEqual([true, null]);

  await knobs.release();
  await expect.poll(names).not.toContain('Clara Mendes');
  expect(names().slice(0, 5)).toEqual(before.filter((name) => name !== 'Clara Mendes').slice(0, 5));
});

test('and where the user had scrolled to', async () => {
  list().scrollTop = 300;
  await nextFrame();
  const [first] = names();
  await goToContacts();
  // The contacts start at 0, so the 300 found below has been restored and not merely left over.
  expect(list().scrollTop).toBe(0);

  view.render({ activeTab: 'chats' });
  await nextFrame();
  expect([list().scrollTop, names()[0]]).toEqual([300, first]);
});

test('the contacts stand there at once, too, until the first page takes their place', async () => {
  const { knobs, accounts } = stage.server;
  const first = () => rows()[0]?.querySelector('.contact-header__name')?.textContent;
  await goToContacts();
  await expect.poll(first).toBe(accounts[1].name);
  view.render({ activeTab: 'chats' });

  const { list: people } = (await knobs.requestAs(accounts[0].id, 'GET /user/list/1')) as { list: { _id: string }[] };
  // With the user and the contact who stood first both taken out, the first row has to change once
  // this answer is shown.
  const others = people.filter(({ _id }) => ![accounts[0].id, accounts[1].id].includes(_id));
  await knobs.answerWith({ path: '/user/list/1', body: { code: 1, data: { list: others } } });
  await knobs.hold('/user/list/1');
  view.render({ activeTab: 'contacts' });
  // Checked straight after the render, without polling, and with the request held: the row can
  // only come from the list kept earlier.
  expect(first()).toBe(accounts[1].name);

  await knobs.release();
  await expect.poll(first).toBe('Clara Mendes');
});
