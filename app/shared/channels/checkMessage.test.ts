/*
 * Pins down what the host accepts from a page, using the real channel declarations. One table
 * lists messages to refuse, and a second test shows how an accepted message is trimmed.
 */
import { expect, test } from 'vitest';
import { checkMessageToHost, type Mode, pageOfBridge } from '.';

test.each<[string, string, Mode, string, unknown[]]>([
  ['a channel of another page', 'splash', 'send', 'persistent-storage-set-value', ['APP_THEME', 'dark']],
  ['a message that only the host sends', 'splash', 'send', 'ipc-logout', []],
  ['the wrong mode', 'main', 'invoke', 'os-encryption-decrypt', ['AAAA']],
  ['an unknown bridge', 'other', 'sendSync', 'persistent-storage-get-value', ['APP_THEME']],
  ['a name that every object has', 'main', 'send', 'constructor', []],
  ["one of the host's internal events", 'main', 'send', 'user-logged-in', []],
  ['a missing argument', 'main', 'send', 'change-server-message', []],
  ['a wrong argument', 'main', 'send', 'ipc-update-badge-count', [{ chatCount: 's3cret' }]],
  ['a huge value', 'main', 'send', 'persistent-storage-set-value', ['APP_THEME', { text: 's3cret'.repeat(20_000) }]],
  ['a value that cannot be measured', 'main', 'send', 'persistent-storage-set-value', ['APP_THEME', 1n]],
])('the host refuses %s', (_case, bridge, mode, channel, args) => {
  // The bridge name becomes a page first; "other" becomes the empty text, which no channel lists.
  // The marker "s3cret" is planted in two cases, to prove that a reason never repeats what the
  // message held.
  const verdict = checkMessageToHost(pageOfBridge(bridge), mode, channel, args);
  expect(verdict).toEqual({ isAccepted: false, reason: expect.not.stringContaining('s3cret') });
});

test('handlers get only the declared arguments and fields', () => {
  const verdict = checkMessageToHost('index.html', 'send', 'ipc-create-and-show-window', [
    { token: 'splash.html', bridge: 'main' },
    'more',
  ]);
  // Both extras vanish without a refusal: "more" stands beyond the declared arguments, and
  // `bridge` is a field that the schema does not know.
  expect(verdict).toEqual({ isAccepted: true, args: [{ token: 'splash.html' }] });
});
