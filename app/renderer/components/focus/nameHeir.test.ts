import { expect, onTestFinished, test } from 'vitest';
import { nameHeir, trapFocus } from '.';

test.each<[string, (opener: HTMLButtonElement) => void]>([
  ['removed', (opener) => opener.remove()],
  ['hidden', (opener) => (opener.hidden = true)],
  ['disabled', (opener) => (opener.disabled = true)],
  ['covered', (opener) => (opener.inert = true)],
])('what opened a dialog is %s, under it or just after it: the heir gets the keyboard', async (_name, end) => {
  const area = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => area.remove());
  area.innerHTML = '<div id="history" tabindex="0"></div><button></button><div><button data-autofocus></button></div>';
  nameHeir(area, '#history');
  const [opener, button] = area.querySelectorAll('button');
  for (const isUnderDialog of [true, false]) {
    const next = area.appendChild(opener?.cloneNode() as HTMLButtonElement);
    next.focus();
    const release = trapFocus(button?.parentElement ?? null);
    expect(document.activeElement).toBe(button);
    if (isUnderDialog) end(next);
    release();
    if (!isUnderDialog) end(next);
    await expect.poll(() => document.activeElement?.id).toBe('history');
  }
});
