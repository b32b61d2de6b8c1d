/*
 * Runs the application's own dialogs in a started runtime: a test opens a dialog, presses buttons
 * inside its page and checks what the promise from the dialog call gives. Both tests share one
 * runtime, and `shownDialog` waits until there is exactly one window and it is visible. So each
 * dialog has to be answered and gone before the next one is opened.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTrial, type Trial } from '../../../testing/trialRuntime';

let trial: Trial;

beforeAll(async () => {
  trial = await startTrial({ desktop: {} });
  // A machine with neither a portal nor a program for choosing files.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  vi.stubEnv('PATH', '');
});
afterAll(() => {
  vi.unstubAllEnvs();
  return trial.end();
});

async function shownDialog() {
  await expect.poll(() => trial.runtime.windows.all().map(({ state }) => state.isVisible)).toEqual([true]);
  return trial.runtime.windows.all()[0];
}

async function press(label: string): Promise<void> {
  const { contents } = (await shownDialog()) ?? {};
  // Runs inside the page, so it can use nothing but its argument and the page's globals. The click
  // waits for a timer, which lets the call return its answer before the click can close the
  // window.
  const pressButton = (text: string) => {
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === text);
    setTimeout(() => button?.click());
    return button !== undefined;
  };
  await expect.poll(() => contents?.call(pressButton, label)).toBe(true);
}

test('a message box shows its texts as text and answers the chosen button; closing it cancels, also when its matter is over', async () => {
  const box = { title: 'Warning', message: '<b>Trust?</b>', detail: 'a\nb', buttons: ['Trust', 'Reject'] };

  const trusted = trial.runtime.dialogs.message(box);
  const heading = (await shownDialog())?.contents.call(() => document.querySelector('h1')?.textContent);
  expect(await heading).toBe('<b>Trust?</b>');
  await press('Trust');
  expect(await trusted).toBe(0);

  // With two buttons and no `cancelButton`, the last one cancels, hence 1.
  const closed = trial.runtime.dialogs.message(box);
  (await shownDialog())?.close();
  expect(await closed).toBe(1);

  const matter = new AbortController();
  const withdrawn = trial.runtime.dialogs.message({ ...box, signal: matter.signal });
  await shownDialog();
  matter.abort();
  expect(await withdrawn).toBe(1);
  expect(trial.runtime.windows.all()).toEqual([]);
  // A signal that was aborted beforehand fires no event any more, yet the box must still end as
  // cancelled.
  expect(await trial.runtime.dialogs.message({ ...box, signal: matter.signal })).toBe(1);
});

test('saves into a folder that the user walks to, under no blank name, and over a file only after a second press', async () => {
  const folder = join(trial.folder, 'downloads');
  mkdirSync(join(folder, 'Reports'), { recursive: true });
  writeFileSync(join(folder, 'Reports', 'a.pdf'), '');

  const saved = trial.runtime.dialogs.saveFile({
    title: 'Save',
    buttonLabel: 'Save',
    defaultPath: join(folder, 'a.pdf'),
  });
  await press('Reports/');
  const { contents } = (await shownDialog()) ?? {};
  await expect.poll(() => contents?.call(() => document.querySelector('h1')?.textContent)).toMatch(/Reports$/);
  const name = (text?: string) =>
    contents?.call((text) => {
      const field = document.querySelector('input');
      if (field && text) field.value = text;
      return field?.value;
    }, text);
  // The blank name is trimmed to nothing and so resolves to the folder itself, whereupon the field
  // gets its first name back. Only the next press finds `Reports/a.pdf` and turns the button into
  // "Replace".
  await name('  ');
  await press('Save');
  await expect.poll(() => name()).toBe('a.pdf');
  await press('Save');
  await press('Replace');
  expect(await saved).toBe(join(folder, 'Reports', 'a.pdf'));

  // `gone` does not exist, so the dialog starts in the nearest folder above it.
  const chosen = trial.runtime.dialogs.chooseFolder({ title: 'Folder', defaultPath: join(folder, 'gone') });
  await press('OK');
  expect(await chosen).toBe(folder);

  const cancelled = trial.runtime.dialogs.chooseFolder({ title: 'Folder' });
  await press('Cancel');
  expect(await cancelled).toBeUndefined();
});
