/*
 * Drives debug mode through a test host, with restarts and a failing link, and checks the log
 * lines that single protocol events turn into.
 */
import { expect, test, vi } from 'vitest';
import { settle, startHost } from '../../testing/startHost';
import { TYPES } from '../container';
import { describeTraffic } from './describeTraffic';

test('debug mode stays on across restarts until it is switched off, and the title bar follows', async () => {
  const first = await startHost();
  const label: unknown[] = [];
  // Asks for the state at the moment the top bar is told to render, so a menu update sent before
  // the link is attached would record false here.
  first.page.on('ipc-render-top-bar', async () => label.push(await first.page.invoke('ipc-debugging-state')));
  await first.container.get(TYPES.CDTDebuggerService).initialize(first.main);
  await settle();
  expect(label).toEqual([true]);

  // Nothing switches debug mode on here: the restarted host does it from the stored setting once
  // its page has loaded.
  const second = await first.restart();
  await settle();
  expect(second.main.contents.debugSessions).toMatchObject([{ isAttached: true, commands: ['Network.enable'] }]);
  await second.container.get(TYPES.CDTDebuggerService).terminate();
  expect(await second.page.invoke('ipc-debugging-state')).toBe(false);
  expect((await second.restart()).main.contents.debugSessions).toEqual([]);
});

test('a switch-on that fails leaves debug mode off', async () => {
  const { container, main } = await startHost();
  const link = await main.contents.debug();
  // The link attaches but refuses the command, so initialize fails halfway and has to undo the
  // attachment.
  vi.spyOn(link, 'send').mockRejectedValue(new Error('closed'));
  vi.spyOn(main.contents, 'debug').mockResolvedValue(link);
  await expect(container.get(TYPES.CDTDebuggerService).initialize(main)).rejects.toThrow(
    'Failed while trying to initialize CDT interceptors',
  );
  expect([link.isAttached, container.get(TYPES.PersistentStorage).get('APP_DEBUGGING_MODE')]).toEqual([false, false]);
});

// The data URL is cut to 50 characters: its prefix up to the comma takes 22, which leaves 28 of
// the 99 letters. The last case has a quote inside the password, which must not end the mask
// early.
test.each([
  ['Network.dataReceived', {}, undefined],
  [
    'Network.responseReceived',
    { response: { url: `data:image/png;base64,${'A'.repeat(99)}` } },
    `[Network.responseReceived] {"response":{"url":"data:image/png;base64,${'A'.repeat(28)}..."}}`,
  ],
  [
    'Network.requestWillBeSent',
    { request: { postDataEntries: [{ bytes: btoa('{"password":"x"}') }] } },
    '[Network.requestWillBeSent] {"request":{}}',
  ],
  [
    'Network.webSocketFrameSent',
    { payloadData: `42${JSON.stringify(['login', { password: 'a"b', id: 1 }])}` },
    '[Network.webSocketFrameSent] {"payloadData":"42["login",{"password":"***","id":1}]"}',
  ],
])('describes %s', (method, params, line) => {
  expect(describeTraffic(method, params)).toBe(line);
});
