/*
 * Clicks on notifications through a fake scope with two windows, and checks what each window is
 * told and whether it is asked to come forward.
 */
import { expect, test, vi } from 'vitest';
import { serveWorker, type WorkerScope } from './serveWorker';

// No script can click a real notification. The caches are tried in the real engine, by a story.
test.each([
  ['message', '', 'chat.open', true],
  ['call', '', 'chat.open', true],
  ['call', 'call.accept', 'call.accept', true],
  ['call', 'call.cancel', 'call.cancel', false],
  ['other', '', undefined, false],
])('a click on a %s notification (button "%s") tells every window %s', async (tag, action, told, isFocused) => {
  // Focusing is refused on purpose: the handler has to finish all the same.
  const windows = [1, 2].map(() => ({ postMessage: vi.fn(), focus: vi.fn().mockRejectedValue(new Error('Refused')) }));
  const listeners = new Map<string, (event: object) => void>();
  serveWorker({
    clients: { matchAll: async () => windows },
    addEventListener: listeners.set.bind(listeners),
  } as unknown as WorkerScope);

  const notification = { tag, data: { roomID: '3-g' }, close: vi.fn() };
  // The promise's own `resolve` stands in for `waitUntil`. Given the handler's promise, it settles
  // with it, so the checks run after the whole relay.
  await new Promise((waitUntil) => listeners.get('notificationclick')?.({ notification, action, waitUntil }));
  expect(notification.close).toHaveBeenCalledOnce();
  for (const { postMessage, focus } of windows) {
    expect(postMessage.mock.calls).toEqual(told ? [[{ action: told, data: notification.data }]] : []);
    expect(focus).toHaveBeenCalledTimes(Number(isFocused));
  }
});
