import { page, userEvent } from '@vitest/browser/context';
import { expect, onTestFinished, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { CLIENT_ACTION, CLIENT_MESSAGE } from '../../notifications';
import type { ChatModel } from '../../records/chats';
import { recordCalls, stageWithServerEachTest } from '../../testing';
import { PhoneDialerView } from './PhoneDialerView';
import { movedCaret, readNumber, shownNumber } from './typedNumber';

const stage = stageWithServerEachTest();
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = page.getByRole('textbox', { name: 'Phone number' });

test.each([
  ['a pasted number', '+7 912 345-67-89', 16, '+7 (912) 345-67-89', 18],
  ['a letter within a number', '12a345', 3, '12345', 2],
  ['a digit deleted from the mask', '+7 (91) 345-67-89', 6, '7913456789', 3],
  ['300 digits', '1'.repeat(300), 300, '1'.repeat(25), 25],
  ['other signs', '*100#', 1, '*100#', 1],
])('%s', (_case, text, caret, shown, newCaret) => {
  const result = shownNumber(readNumber(text));
  expect([result, movedCaret(text, caret, result)]).toEqual([shown, newCaret]);
});

async function openDialer() {
  const calls = recordCalls(stage);
  await stage.signIn();
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
  const el = document.createElement('div');
  el.className = 'header-dialer dialer-inside';
  stage.page.append(el);
  stage.show(new PhoneDialerView({ el }));
  await button('Dial a number').click();
  await expect.element(field).toHaveFocus();
  return calls;
}

test('calls the digits of a number from the pad, and a long press of 0 gives a plus', async () => {
  const calls = await openDialer();
  await button('0 +').click({ delay: 750 });
  for (const key of ['7', '9 WXYZ', '0 +']) await page.getByRole('button', { name: key }).click();
  await expect.element(field).toHaveValue('+790');
  await button('Backspace').click();
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  await button('Dial a number').click();
  await userEvent.keyboard('{Enter}');
  expect(calls.asked).toMatchObject([{ typeUnion: 0, targetID: '79', name: '79', isExternal: true }]);
  await expect.element(field).not.toBeInTheDocument();
});

test('an Enter in another field calls nobody', async () => {
  const calls = await openDialer();
  await field.fill('102');
  stage.page.append(document.createElement('textarea'));
  stage.page.querySelector('textarea')?.focus();
  await userEvent.keyboard('Yes{Enter}');
  expect(calls.asked).toEqual([]);
  await field.click();
  await userEvent.keyboard('{Enter}');
  expect(calls.asked).toMatchObject([{ targetID: '102' }]);
});

test('nor does one behind a click on a notification, also where nothing can be written', async () => {
  const calls = await openDialer();
  await field.fill('102');
  channel('sw-channel').trigger(CLIENT_MESSAGE, { action: CLIENT_ACTION.CHAT_OPEN });
  await userEvent.keyboard('Yes{Enter}');
  expect(calls.asked).toEqual([]);
});

test('a short press of 0 stays one on a busy page, which hears late of its end', async () => {
  await openDialer();
  const zero = button('0 +').element();
  const press = new MouseEvent('mousedown', { bubbles: true });
  const release = new MouseEvent('click', { bubbles: true });
  zero.dispatchEvent(press);
  for (const start = performance.now(); performance.now() < start + 750; );
  zero.dispatchEvent(release);
  await expect.element(field).toHaveValue('0');
});

test('in a low window the pad scrolls to the call, stays where the mouse presses, and opens with the field in sight', async () => {
  onTestFinished(() => page.viewport(800, 650));
  await page.viewport(640, 400);
  const calls = await openDialer();
  await field.fill('1023');
  const pad = page.getByRole('dialog').element();
  expect(pad.getBoundingClientRect().bottom).toBeLessThan(innerHeight);
  pad.scrollTop = pad.scrollHeight;
  const { scrollTop } = pad;
  await button('Backspace').click();
  expect(pad.scrollTop).toBe(scrollTop);
  await userEvent.keyboard('{Escape}');
  await button('Dial a number').click();
  await expect.element(field).toHaveFocus();
  expect(pad.scrollTop).toBeLessThan(scrollTop);

  await button('Call').click();
  expect(calls.asked).toMatchObject([{ targetID: '102' }]);
});

test('knows the colleague with exactly this number, and opens the chat', async () => {
  await openDialer();
  const users = {
    list: [
      { _id: 'eve', name: 'Eve', sip: [{ shortPhone: '1021' }] },
      { _id: 'ben', name: 'Ben' },
    ],
  };
  const ben = { _id: 'ben', name: '<b>Ben</b>', created: 1, sip: [{ shortPhone: '102' }] };
  const body = { code: 1, data: { users: { list: [users.list[0], ben] } } };
  await stage.server.knobs.answerWith({ path: '/search', body });
  const opened = vi.fn();
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, (chat: ChatModel) => opened(chat.get('chatId')));
  await field.fill('102');
  await expect.element(page.getByText('<b>Ben</b>')).toBeVisible();
  await button('Message').click();
  expect(opened).toHaveBeenCalledWith('ben');
});

test('does not open while a call runs', async () => {
  const calls = await openDialer();
  document.body.click();
  calls.ring('3-plan');
  await expect.element(button('Dial a number')).toHaveAttribute('aria-disabled', 'true');
  stage.page.querySelector<HTMLElement>('.js-dialer')?.click();
  await expect.element(field).not.toBeInTheDocument();
});
