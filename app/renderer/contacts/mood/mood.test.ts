import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { stageEachTest } from '../../testing';
import { InCallStatusSwitchView } from './InCallStatusSwitchView';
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
  runServerVersion(version);
  loginUserManager.setUser({ _id: 'anna', mood });
  const editor = stage.show(new UserMoodModalView());
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  for (const step of steps) {
    if (step.startsWith('>')) {
      await page.getByRole('combobox').click();
      await page.getByRole('option', { name: step.slice(1) }).click();
    } else {
      await userEvent.keyboard(step);
    }
  }
  expect(editor.submit()).toEqual(sent);
});

test('the switch of the in-call status starts from the stored choice and gives the new one', async () => {
  loginUserManager.setUser({ _id: 'anna', showCallStatus: 1 });
  const view = stage.show(new InCallStatusSwitchView());
  expect(view.save()).toBe(1);
  await page.getByRole('switch', { name: 'In call' }).click();
  expect(view.save()).toBe(0);
});
