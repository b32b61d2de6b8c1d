/*
 * Checks on a display which window gets the keys while a dialog opens. The tests send keys and
 * clicks as a user would, then look at the title of the focused window, the dialog's answer, or
 * the field in the main window. The first three ask questions by message boxes; the last plays the
 * desktop's portal itself, with an object on the bus and a bare X window for the dialog. Focus
 * moves with a delay, so each state is awaited before the keys that depend on it are sent.
 */
import { expect, test } from 'vitest';
import { nextEvent } from '../../../common/Emitter';
import { deferred } from '../../../common/promises';
import { MAIN_BOUNDS, stageOnDisplay } from '../../../testing/displayTrial';
import { offer, type Properties, startBus } from '../../../testing/sessionBus';
import type { X11Surface } from '../../windows/x11/X11Surface';
import { words } from '../../windows/x11/XConnection';
import { PORTAL } from './systemChoosers';

const stage = stageOnDisplay({ desktop: {} });
const focusedTitle = async () => (await stage.user.does('getactivewindow getwindowname')).stdout.trim();

/** In the field of a window's page. `written` tells what stands there, and how often the page has heard Enter. */
async function startWriting() {
  const window = await stage.showMain();
  await stage.user.does('mousemove 150 145 click 1');
  await window.contents.call(() => {
    const field = document.querySelector('input') as HTMLInputElement;
    // Each Enter adds a new class, `enter-0` and then `enter-1`, so the number of classes counts
    // them. `void` matters: a handler that returned `false` for the other keys would keep them
    // from being written.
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

  // Listens before the window is shown, or the event could be missed.
  const focused = nextEvent(parent, 'focus');
  parent.show();
  await focused;

  // The parent has just taken the focus, so the question has to come forward once more.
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
  // The space and the Enter have gone to the main window's field: the text ends in a blank, and
  // one Enter was counted.
  await expect.poll(written).toEqual(['we_meet ', 1]);

  question()?.focus();
  await expect.poll(focusedTitle).toBe('Allow?');
  // Even with the focus on the window no button is chosen yet, so the first space and Return do
  // nothing. The first Tab reaches "Yes" and the second "No", which the last Return presses: 1.
  await stage.user.does('key space key Return key Tab key Tab key Return');
  expect(await answer).toBe(1);
});

// Each row has the held key, the key pressed after it, and the answer. The two keys stand for
// different answers: a held Return that got through would give 0, where the Escape after it gives
// 1.
test.each([
  ['Return', 'Escape', 1],
  ['space', 'Escape', 1],
  ['Escape', 'Return', 0],
])('%s, held since before a question shows, does not answer it', async (key, nextKey, expected) => {
  const { window: parent } = await startWriting();
  await stage.user.does(`keydown ${key}`);
  const box = { parent, title: 'Delete?', message: '', buttons: ['Yes', 'No'] };
  const answer = stage.trial.runtime.dialogs.message(box);
  await expect.poll(focusedTitle).toBe('Delete?');
  const question = stage.trial.runtime.windows.all().find(({ title }) => title === 'Delete?');
  // Waits until a repeat of the held key has reached the page. If the key were let go earlier, the
  // test would pass without having tried anything.
  await question?.contents.call(
    () => new Promise((resolve) => addEventListener('keydown', (event) => event.repeat && resolve(undefined))),
  );
  await stage.user.does(`keyup ${key} key ${nextKey}`);
  expect(await answer).toBe(expected);
});

test("the desktop's dialog gets the keyboard when it shows; an Enter that comes before it sends nothing", async () => {
  await startBus();
  const { x, does } = stage.user;
  const dialog = x.newId();
  const asked = deferred<string[]>();
  const portal = await offer(PORTAL, {
    SaveFile: (parent: string, title: string, options: Properties) => {
      // The path ends in the caller's token, by which `askPortal` knows the response as its own.
      const request = `${PORTAL.path}/request/1/${options.handle_token?.value}`;
      asked.resolve([parent, title, request]);
      return ['o', request];
    },
  });
  const { window: parent, written } = await startWriting();
  const path = stage.trial.runtime.dialogs.saveFile({ parent, title: 'Save' });
  const [parentName, title = '', request = ''] = await asked.promise;
  expect(parentName).toBe((parent.surface as X11Surface).portalName);
  // While the dialog is on its way, Enter is kept from the page and other keys are not: the `a`
  // arrives, and no Enter is counted.
  await does('key Return key a');
  await expect.poll(written).toEqual(['a', 0]);

  // So show the first windows of a program on some desktops: in front, and without the keyboard.
  x.tell('CreateWindow', dialog, x.root, 300, 300, 200, 200);
  x.setProperty(dialog, '_NET_WM_NAME', 'UTF8_STRING', Buffer.from(title));
  x.setProperty(dialog, '_NET_WM_USER_TIME', 'CARDINAL', words(0));
  x.tell('MapWindow', dialog);
  const active = async () => (await x.numbers(x.root, '_NET_ACTIVE_WINDOW'))[0];
  await expect.poll(active).toBe(dialog);

  // So they do when the dialog's question "Replace the file?" closes. The manager here would do better if it knew.
  x.setProperty(dialog, 'WM_TRANSIENT_FOR', 'WINDOW', words((parent.surface as X11Surface).window.id));
  x.setProperty(dialog, '_NET_WM_STATE', 'ATOM', words(x.atoms._NET_WM_STATE_MODAL));
  await expect.poll(() => parent.state.isFocused).toBe(false);
  // The focus goes to the parent on purpose, and the dialog has to get it back without any further
  // act of the user.
  const isBeneath = nextEvent(parent, 'focus');
  parent.focus();
  await isBeneath;
  await expect.poll(active).toBe(dialog);

  x.tell('DestroyWindow', dialog);
  // Any code but 0 means that nothing was chosen, so the path is `undefined`.
  portal.signal(request, 'org.freedesktop.portal.Request', 'Response', ['ua{sv}', 1, {}]);
  expect(await path).toBeUndefined();
  await expect.poll(() => parent.state.isFocused).toBe(true);
  // With the dialog gone, Enter must reach the page again.
  await does('key Return');
  await expect.poll(written).toEqual(['a', 1]);
});
