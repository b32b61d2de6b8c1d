/*
 * Drives the mood editor and the in-call switch by clicks and keys, and checks what they would
 * send. The table of steps asks the editor alone, through submit(); the later editor tests open
 * the whole dialog, so that focus, closing and refused requests take part. Each test sets the user
 * before it builds a view, since the views read the stored mood or choice at that point.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { attention } from '../../core/attention';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { inUsersTurn, stageEachTest } from '../../testing';
import { InCallStatusSwitchView } from './InCallStatusSwitchView';
import { openMoodEditor } from './openMoodEditor';
import { UserMoodModalView } from './UserMoodModalView';

const stage = stageEachTest();
const busy = { type: 6, text: 'till noon' };

/** A step that begins with ">" chooses that kind; any other is typed. */
test.each<[string, { type: number; text?: string } | undefined, string[], unknown, string?]>([
  ['a kind chosen twice', undefined, ['>On vacation', '>On vacation'], { type: 2 }],
  ['the same kind again after typing', busy, ['! ', '>Busy'], { type: 6, text: 'till noon!' }],
  ['a way back to the stored mood', busy, ['>Day off', '>Busy'], undefined],
  ['own words without words', { type: 2 }, ['>Your status'], undefined],
  ['a text that is too long', { type: 1, text: 'a'.repeat(62) }, ['bcd'], { type: 1, text: `${'a'.repeat(62)}bc` }],
  ['typing without a kind', { type: 7, text: 'old' }, ['x'], undefined],
  ['no mood', busy, ['>No status'], { type: 0 }, '1.7.0'],
  ['no mood on an older server', busy, ['>No status'], null, '1.6.9'],
])('what is sent after %s', async (_, mood, steps, sent, version = '1.11.0') => {
  // A cleared mood depends on this: 1.7.0 gets { type: 0 }, 1.6.9 gets null. It has to be set
  // before submit() compares versions.
  runServerVersion(version);
  loginUserManager.setUser({ _id: 'anna', mood });
  const editor = stage.show(new UserMoodModalView());
  for (const step of steps) {
    if (step.startsWith('>')) {
      await page.getByRole('combobox').click();
      await page.getByRole('option', { name: step.slice(1) }).click();
    } else {
      await page.getByRole('textbox').click();
      // {End} puts the caret behind the stored words. "till noon" becomes "till noon! ", which is
      // trimmed on sending; 62 letters and "bcd" are cut to 64, which leaves "bc".
      await userEvent.keyboard(`{End}${step}`);
    }
  }
  // toEqual() keeps null, which clears the mood, apart from undefined, which sends nothing.
  expect(editor.submit()).toEqual(sent);
});

test.each([
  ['goes on with the words', ''],
  ['lets Tab lead to the words', '{Tab}'],
])('the editor begins where something can be chosen, and %s', async (_does, key) => {
  loginUserManager.setUser({ _id: 'anna' });
  inUsersTurn(() => void openMoodEditor());
  await expect.element(page.getByRole('combobox')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('option', { name: 'No status' })).toHaveFocus();
  // A kind chosen by keys doesn't move the focus to the words. Without Tab it is the first letter,
  // "t", that moves it, and that letter must not get lost on the way.
  await userEvent.keyboard(`{ArrowDown}{Enter}${key}till Monday`);
  expect([page.getByRole('combobox').element().textContent, page.getByRole('textbox').element()]).toMatchObject([
    'On vacation',
    { value: 'till Monday' },
  ]);
});

test('with a status set, too, the arrows choose another, and what is typed goes on behind the old words', async () => {
  loginUserManager.setUser({ _id: 'anna', mood: busy });
  inUsersTurn(() => void openMoodEditor());
  await expect.element(page.getByRole('combobox')).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(page.getByRole('option', { name: 'Busy' })).toHaveFocus();
  // The comma has to pass isLetterKey() to reach the field, and the caret has to stand behind
  // "till noon" for the words to join in this order.
  await userEvent.keyboard('{ArrowDown}{Enter}, or later');
  expect([page.getByRole('combobox').element().textContent, page.getByRole('textbox').element()]).toMatchObject([
    'Your status',
    { value: 'till noon, or later' },
  ]);
});

test('the editor makes way for a chat that the user asks for, but not with a new status', async () => {
  loginUserManager.setUser({ _id: 'anna', mood: busy });
  const isOpen = () => page.getByRole('textbox').query() !== null;
  for (const [text, stays] of [
    ['till Monday', true],
    ['till noon', false],
  ] as const) {
    // The first round leaves the dialog open with "till Monday", so the second goes on in it.
    // There the stored words are put back, nothing counts as changed, and uncover() closes it at
    // once.
    if (!isOpen()) inUsersTurn(() => void openMoodEditor());
    await page.getByRole('textbox').fill(text);
    attention.uncover();
    expect(isOpen()).toBe(stays);
  }
});

test('a status on its way can be closed, not cancelled, and is still there after a refusal', async () => {
  loginUserManager.setUser({ _id: 'anna', mood: busy });
  const refusals: (() => void)[] = [];
  // Each request hangs until the test calls its entry in refusals, so what shows while saving can
  // be checked before the refusal comes.
  const send = vi
    .spyOn(userApiService, 'updateUserMood')
    .mockImplementation(() => new Promise((_, refuse) => refusals.push(() => refuse(new Error('500')))) as never);
  inUsersTurn(() => void openMoodEditor());
  await page.getByRole('textbox').fill('till Monday');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.element(page.getByRole('button', { name: 'Close' })).toBeVisible();
  refusals[0]?.();
  const notice = page.getByRole('dialog', { name: 'API error' });
  await expect.element(notice).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Cancel' })).toBeVisible();
  await expect.element(page.getByRole('textbox')).toHaveValue('till Monday');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog', { name: 'Close without saving?' })).toBeVisible();
  await userEvent.keyboard('{Escape}');

  await page.getByRole('button', { name: 'Save' }).click();
  refusals[1]?.();
  await expect.element(notice).toBeVisible();
  await page.getByRole('button', { name: 'Save' }).click();
  expect(notice.query()).toBeNull();
  await page.getByRole('button', { name: 'Close' }).click();
  // The editor has left the page by now, so save() doesn't touch it again. The words must still be
  // there to be sent once more.
  refusals[2]?.();
  await page.getByRole('button', { name: 'Try again' }).click();
  // Three times Save and one "Try again" make four requests. The kind stays 6, as only the words
  // were changed.
  expect(send.mock.calls.map(([mood]) => mood)).toEqual(Array(4).fill({ type: 6, text: 'till Monday' }));
});

test('the switch of the in-call status starts from the stored choice and gives the new one', async () => {
  loginUserManager.setUser({ _id: 'anna', showCallStatus: 1 });
  const view = stage.show(new InCallStatusSwitchView());
  expect(view.save()).toBe(1);
  await page.getByRole('switch', { name: 'In call' }).click();
  expect(view.save()).toBe(0);
});
