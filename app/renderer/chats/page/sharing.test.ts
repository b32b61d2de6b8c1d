/*
 * Starts sharing Ben Okafor's contact from his open chat and follows the ways a share can end: one
 * picked chat, several ticked chats, or Escape. The setup leaves the page blurred with the share
 * running, so a test begins at the choice of a target. What was sent is read from the server's
 * record, what is open from the active row.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test } from 'vitest';
import { APP_EVENTS, channel } from '../../core/bus';
import type { ChatModel } from '../../records/chats';
import { ChatContentView } from '..';
import { activeNames, chatsStageEachTest, row } from '../testing/chatsStage';

const stage = chatsStageEachTest({ hasSamples: true });
const chats = channel('chats-channel');
const field = page.getByRole('textbox', { name: 'Type your message...' });
const isBlurred = () => document.querySelector('.handle-blur--active') !== null;

/**
 * Reads the record afresh at each call, so it can be polled. The result has one entry for each
 * `sendMessage`, and `Object` turns a missing payload into an empty object instead of an error.
 */
async function sentEntities(): Promise<unknown[]> {
  const { events } = await stage.server.record();
  return events.filter(({ name }) => name === 'sendMessage').map(({ payload }) => Object(payload).entities);
}

beforeEach(async () => {
  // `isBlurred` looks for the active class on an element, so one that can take it is put in place
  // before the share starts.
  stage.page.insertAdjacentHTML('beforeend', '<div class="handle-blur"></div>');
  stage.show(new ChatContentView()).$el.css('height', 650);
  await (await row('Ben Okafor')).click();
  // The contact to share is whatever chat is open now, so the click on Ben's row has to come
  // first.
  chats.trigger(APP_EVENTS.CONTACT_SHARE_START, chats.request(APP_EVENTS.CHAT_MODEL) as ChatModel);
  expect(isBlurred()).toBe(true);
  // The tools of the chat that the contact comes from rest, too.
  for (const tool of stage.page.querySelectorAll('.heading-tools > li')) expect(tool).toHaveProperty('inert', true);
});

test('a shared contact goes to the picked chat as a mention, with the words beside it, and leaves no draft in its own', async () => {
  const { id: userId } = stage.server.accounts[1];
  // Typed before a target is picked: the words have to follow the mention into the chosen chat.
  await userEvent.keyboard('knows');
  await (await row('Weekly sync')).click();
  expect(isBlurred()).toBe(false);
  await expect.element(field).toHaveTextContent('@Ben Okafor knows');
  await userEvent.keyboard('{Enter}');
  await expect.element(await row('Weekly sync')).toHaveTextContent('@Ben Okafor knows');
  await expect.poll(sentEntities).toMatchObject([[{ type: 1, offset: 0, userId }]]);

  await (await row('Ben Okafor')).click();
  expect(field.element().textContent).toBe('');
});

test('it goes to each ticked chat from where the share began', async () => {
  await page.getByText('Select multiple').click();
  for (const name of ['Saved Messages', 'Weekly sync']) await (await row(name)).getByRole('checkbox').click();
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(sentEntities).toHaveLength(2);
  // Sending to ticked chats opens none of them: Ben's chat is still the active one.
  expect([isBlurred(), activeNames()]).toEqual([false, ['Ben Okafor']]);
});

test('Escape asks before the ticked chats are forgotten, also in the field', async () => {
  await page.getByText('Select multiple').click();
  const tick = (await row('Weekly sync')).getByRole('checkbox');
  await tick.click();
  // The first round leaves the focus where the tick put it, the second moves it into the field. In
  // both, one Escape brings up the question and the next only dismisses it, so the tick stays.
  for (const place of [undefined, field]) {
    await place?.click();
    await userEvent.keyboard('{Escape}');
    await expect.element(page.getByRole('dialog', { name: /cancel the sending/ })).toBeVisible();
    await userEvent.keyboard('{Escape}');
    await expect.element(tick).toBeChecked();
  }
  // The loop ended with the question dismissed, so this Escape asks once more, and now it is
  // confirmed.
  await userEvent.keyboard('{Escape}');
  await page.getByRole('button', { name: 'Cancel the forwarding' }).click();
  expect(isBlurred()).toBe(false);
});

test('Escape in the field closes the chat, and lifts the blur', async () => {
  // With nothing ticked there is nothing to lose: a single Escape ends the share without a
  // question.
  await field.click();
  await userEvent.keyboard('{Escape}');
  expect([isBlurred(), activeNames()]).toEqual([false, []]);
});
