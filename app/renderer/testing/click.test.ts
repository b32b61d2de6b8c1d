/*
 * Asks for a click on a button that comes into view half a second later, so the click must keep
 * trying until it can land.
 */
import { page } from '@vitest/browser/context';
import { expect, onTestFinished, test, vi } from 'vitest';

test('a click waits for a button that still stands beside the page', async () => {
  const button = document.body.appendChild(document.createElement('button'));
  onTestFinished(() => button.remove());
  button.textContent = 'Late';
  // Its left edge lies on the right border of the viewport.
  Object.assign(button.style, { position: 'fixed', left: '100%' });
  const listener = vi.fn();
  button.addEventListener('click', listener);
  setTimeout(() => Object.assign(button.style, { left: '0' }), 500);
  await page.getByRole('button', { name: 'Late' }).click();
  expect(listener).toHaveBeenCalledOnce();
});
