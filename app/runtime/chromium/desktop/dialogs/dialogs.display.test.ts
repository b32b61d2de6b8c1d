import { expect, test } from 'vitest';
import { nextEvent } from '../../../common/Emitter';
import { MAIN_BOUNDS, stageOnDisplay } from '../../../testing/displayTrial';

const stage = stageOnDisplay({ desktop: {} });

test('a question for a hidden window is in front, and takes the keys, once that window is shown', async () => {
  const { runtime, open } = stage.trial;
  const focusedTitle = async () => (await stage.user.does('getactivewindow getwindowname')).stdout.trim();
  const parent = await open('main.html', { frame: false, title: 'Main', bounds: MAIN_BOUNDS });
  const answer = runtime.dialogs.message({
    parent,
    kind: 'question',
    title: 'Trust?',
    message: '',
    buttons: ['Yes', 'No'],
  });
  await expect.poll(focusedTitle).toBe('Trust?');

  const focused = nextEvent(parent, 'focus');
  parent.show();
  await focused;

  await expect.poll(focusedTitle).toBe('Trust?');
  await stage.user.does('key Return');
  expect(await answer).toBe(0);
});
