/*
 * Checks which lines focusFaults reports, and that it spares windows, the focus folder,
 * development files and everything outside the renderer.
 */
import { expect, test } from 'vitest';
import { focusFaults } from './focusFaults';

test.each([
  ['app/renderer/chats/a.ts', 'row?.focus();', true],
  ['app/renderer/chats/a.tsx', 'input.current?.focus({ preventScroll: true });', true],
  ['app/renderer/chats/a.ts', "$row.trigger('focus');", true],
  ['app/renderer/chats/a.ts', 'window.focus();', false],
  ['app/renderer/chats/a.ts', 'takeFocus(row);', false],
  ['app/renderer/chats/a.test.ts', 'row.focus();', false],
  ['app/renderer/components/focus/a.ts', 'row.focus();', false],
  ['app/main/a.ts', 'view.focus();', false],
])('in %s, %s is a fault: %s', (file, line, isFault) => {
  // The leading newline puts the sample on the second line, so the ':2' expected below proves that
  // lines count from one.
  const faults = focusFaults(file, `\n${line}`);
  expect(faults.length).toBe(Number(isFault));
  if (isFault) expect(faults[0]).toMatch(/:2 .*takeFocus/);
});
