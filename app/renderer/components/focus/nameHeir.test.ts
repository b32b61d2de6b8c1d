import { expect, onTestFinished, test } from 'vitest';
import { nameHeir, trapFocus } from '.';

test.each<[string, string, (opener: HTMLButtonElement) => void]>([
  ['removed', 'under it', (opener) => opener.remove()],
  ['removed', 'just after it', (opener) => opener.remove()],
  ['hidden', 'under it', (opener) => (opener.hidden = true)],
  ['disabled', 'under it', (opener) => (opener.disabled = true)],
  ['covered', 'under it', (opener) => (opener.inert = true)],
])('what opened a dialog is %s %s: the heir gets the keyboard', async (_name, when, end) => {
  const area = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => area.remove());
  area.innerHTML = '<div id="history" tabindex="0"></div><button></button><div><button data-autofocus></button></div>';
  area.dataset.heir = '#history';
  const [opener, button] = area.querySelectorAll('button') as Iterable<HTMLButtonElement>;
  opener?.focus();
  const release = trapFocus(button?.parentElement ?? null);
  expect(document.activeElement).toBe(button);
  const steps = [() => end(opener as HTMLButtonElement), release];
  for (const step of when === 'under it' ? steps : steps.reverse()) step();
  await expect.poll(() => document.activeElement?.id).toBe('history');
});

test('what has the keyboard is removed without any dialog: the heir that was named gets it', async () => {
  const area = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => area.remove());
  area.innerHTML = '<div id="history" tabindex="0"></div><button></button>';
  nameHeir(area, '#history');
  const button = area.querySelector('button');
  button?.focus();
  button?.remove();
  await expect.poll(() => document.activeElement?.id).toBe('history');
});
