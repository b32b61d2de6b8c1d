import { expect, test } from 'vitest';
import { startHost, type TestHost } from '../../testing/startHost';

const READY = 'deeplink-sign-in-by-link-ready-to-handle';
const invitation = (token: string) => `nerlo-cordo://link?url=https://chat.test#join/${token}`;
const joins = (token: string, server = 'https://chat.test') => ['deeplink-join-by-link', { server, token }];
const ERROR = ['deeplink-error'];

function linkMessages({ main }: TestHost): unknown[][] {
  return main.contents.sent
    .filter(({ channel }) => channel.startsWith('deeplink-'))
    .map(({ channel, args }) => [channel, ...args]);
}

test.for([
  ['nerlo-cordo://link?url=https://chat.test:8443/a?b=1#join/abc-9', joins('abc', 'https://chat.test:8443')],
  ['nerlo-cordo://link/?url=https://chat.test/%E0%A4%A#join/a_1', joins('a_1')],
  ['nerlo-cordo://redirect?access_token=a#join/b', ['deeplink-redirect', { data: '?access_token=a#join/b' }]],
  ['nerlo-cordo://redirect', ERROR, 'Incorrect deeplink: nerlo-cordo://redirect'],
  ['nerlo-cordo://call?to=ben', ERROR, 'Unsupported deeplink event: call'],
  ['nerlo-cordo://link?url=https://chat.test', ERROR, 'match link with event: link with data: ?url=https://chat.test'],
  ['nerlo-cordo://link?url=foo:bar#join/x', ERROR, 'with data: ?url=foo:bar'],
  ['nerlo-cordo://link?url=https://chat%zz#join/x', ERROR, 'with data: ?url=https://chat%zz'],
  [`nerlo-cordo://link${'?url='.repeat(20_000)}`, ERROR, 'Incorrect deeplink: nerlo-cordo://link?url='],
] as [link: string, message: unknown[], logged?: string][])(
  'link %# is answered, and so is the next one',
  async ([link, message, logged = '']) => {
    const host = await startHost();
    host.page.send(READY);
    host.runtime.app.emit('secondStart', [link]);
    host.runtime.app.emit('secondStart', [invitation('next')]);

    expect(linkMessages(host)).toEqual([message, joins('next')]);
    expect(host.log()).toContain(logged);
  },
);

test('an invitation to a server beneath a path is known by the address of that server', async () => {
  const host = await startHost({ settings: { APP_SERVER_ADDRESS: 'https://chat.test/im' } });
  host.page.send(READY);
  for (const page of ['IM.html', 'image/', 'im/', 'im/index.html?a=1']) {
    host.runtime.app.emit('secondStart', [`nerlo-cordo://link?url=https://Chat.test/${page}#join/abc`]);
  }
  const [elsewhere, here] = [joins('abc'), joins('abc', 'https://chat.test/im')];
  expect(linkMessages(host)).toEqual([elsewhere, elsewhere, here, here]);
});

test('links wait until the page is ready, and each is handed over once', async () => {
  const host = await startHost({ args: ['--hidden', invitation('first')] });
  host.runtime.app.emit('secondStart', [invitation('second')]);
  host.runtime.app.emit('secondStart', ['--hidden']);
  expect(linkMessages(host)).toEqual([]);

  host.page.send(READY);
  host.page.send(READY);
  expect(linkMessages(host)).toEqual([joins('first'), joins('second')]);
});
