import { expect, test } from 'vitest';
import { nextEvent } from '../../../common/Emitter';
import { MAIN_BOUNDS, stageOnDisplay } from '../../../testing/displayTrial';

const stage = stageOnDisplay({ desktop: {} });
const focusedTitle = async () => (await stage.user.does('getactivewindow getwindowname')).stdout.trim();

/** In the field of a window's page. `written` tells what stands there, and how often the page has heard Enter. */
async function startWriting() {
  const window = await stage.showMain();
  await stage.user.does('mousemove 150 145 click 1');
  await window.contents.call(() => {
    const field = document.querySelector('input') as HTMLInputElement;
    field.onkeydown = ({ key }) => void (key === 'Enter' && field.classList.add(`enter-${field.classList.length}`));
  });
  const written = () =>
    window.contents.call(() => {
      const { value, classList } = document.querySelector('input') as HTMLInputElement;
      return [value, classList.length];
    });
  return { window, written };
}

test('a question for a hidden window is in front, and takes the keys, once that window is shown', async () => {
  const { runtime, open } = stage.trial;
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

test('a question that nobody waits for lies in front, lets the user write on, and hears no key before Tab', async () => {
  const { window: parent, written } = await startWriting();
  const answer = stage.trial.runtime.dialogs.message({
    parent,
    title: 'Allow?',
    message: '',
    buttons: ['Yes', 'No'],
    isUnasked: true,
  });
  const question = () => stage.trial.runtime.windows.all().find(({ title }) => title === 'Allow?');
  await expect.poll(() => question()?.state.isVisible).toBe(true);
  await expect.poll(stage.user.windowTitles).toEqual(['Main', 'Allow?']);
  await stage.user.does('type --delay 40 we_meet');
  await stage.user.does('key space key Return');
  await expect.poll(written).toEqual(['we_meet ', 1]);

  question()?.focus();
  await expect.poll(focusedTitle).toBe('Allow?');
  await stage.user.does('key space key Return key Tab key Tab key Return');
  expect(await answer).toBe(1);
});
