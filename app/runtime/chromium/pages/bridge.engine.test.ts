import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { Off, PageMessage } from '../../api';
import type { PageWindowState } from '../../api/page';
import { nextEvent } from '../../common/Emitter';
import { type OpenPage, startTrial, type Trial } from '../../testing/trialRuntime';
import { answerWith, startWebServer } from '../../testing/webServer';

let trial: Trial;
let stopReceiving: Off | undefined;

function receive(answer: (message: PageMessage) => unknown = () => undefined): PageMessage[] {
  const heard: PageMessage[] = [];
  stopReceiving = trial.runtime.bridge.receive((message) => {
    heard.push(message);
    return answer(message);
  });
  return heard;
}

beforeAll(async () => {
  trial = await startTrial({
    files: {
      'bridge/narrow.js': `pageRuntime.expose('api', { inner: { ask: () => pageRuntime.sendSync('ask') } });`,
      'pages/strict.html': `<meta http-equiv="Content-Security-Policy" content="default-src 'self'">Strict`,
      'pages/framed.html': '<iframe src="index.html"></iframe>',
    },
  });
});
afterEach(() => stopReceiving?.());
afterAll(() => trial.end());

test('tells the host who speaks, and carries data both ways under a strict content policy', async () => {
  const heard = receive(({ args }) => args);
  const contents = await trial.freshPage('strict.html');
  const data = [undefined, new Date(5), { text: 'é\0"\u2028', bytes: Uint8Array.of(1, 255) }];

  const answers = await contents.call(async (args) => {
    const { host } = globalThis as OpenPage;
    host.send('one', ...args);
    return [host.sendSync('two', ...args), await host.invoke('three', ...args)];
  }, data);

  expect(answers).toEqual([data, data]);
  expect(heard.map(({ mode, channel }) => `${mode} ${channel}`)).toEqual(['send one', 'sendSync two', 'invoke three']);
  expect(heard.every(({ from }) => from.contents === contents && from.bridge === 'open')).toBe(true);
});

test('answers every call, also when the host throws or its answer is no plain data', async () => {
  const circle: Record<string, unknown> = {};
  circle.self = circle;
  receive(({ channel }) => (channel === 'circle' ? circle : Promise.reject(new Error('No such setting'))));
  const contents = await trial.freshPage();

  const failures = await contents.call(async () => {
    const { host } = globalThis as OpenPage;
    const calls = ['throws', 'circle'].flatMap((channel) => [
      host.invoke(channel),
      (async () => host.sendSync(channel))(),
    ]);
    return (await Promise.allSettled(calls)).map((call) => call.status === 'rejected' && call.reason.message);
  });

  expect(failures).toEqual(['No such setting', 'No such setting', expect.any(String), expect.any(String)]);
});

test('a read never overtakes the write before it', async () => {
  let stored: unknown;
  stopReceiving = trial.runtime.bridge.receive(({ channel, args }) => {
    if (channel === 'write') stored = args[0];
    return stored;
  });
  const contents = await trial.freshPage();

  const overtaken = await contents.call(() => {
    const { host } = globalThis as OpenPage;
    // Left to race, a read wins three to six times in a hundred.
    return Array.from({ length: 500 }, (_, value) => value).filter((value) => {
      host.send('write', value);
      return host.sendSync('read') !== value;
    });
  });

  expect(overtaken).toEqual([]);
});

test('a page that listens in on every request does not see the calls of its bridge', async () => {
  receive(() => 'answered');
  const contents = await trial.freshPage();

  const outcome = await contents.call(() => {
    const overheard: unknown[] = [];
    for (let layer = XMLHttpRequest.prototype; 'send' in layer; layer = Object.getPrototypeOf(layer)) {
      layer.send = (body) => void overheard.push(body);
    }
    return [(globalThis as OpenPage).host.sendSync('read'), overheard];
  });

  expect(outcome).toEqual(['answered', []]);
});

test('delivers the messages of the host in order, and works again after a reload', async () => {
  receive(() => 'still here');
  const contents = await trial.freshPage();
  await contents.call(() => (globalThis as OpenPage).host.send('before the reload'));
  contents.reload();
  await nextEvent(contents, 'loaded');

  const heard = contents.call(
    () =>
      new Promise((resolve) => {
        const { host } = globalThis as OpenPage;
        const seen = [host.sendSync('ask')];
        host.on('count', (number) => seen.push(number) === 4 && resolve(seen));
      }),
  );
  for (const number of [1, 2, 3]) contents.send('count', number);

  expect(await heard).toEqual(['still here', 1, 2, 3]);
});

test('a page reaches only what its bridge exposes, whatever it replaces or forges', async () => {
  const heard = receive(() => 'answer');
  const { contents } = await trial.open('index.html', { bridge: 'narrow' });

  const findings = await contents.call(async () => {
    const { api } = globalThis as unknown as { api: { inner: { ask(): string } } };
    const spied: unknown[] = [];
    XMLHttpRequest.prototype.send = (body) => void spied.push(body);
    JSON.stringify = (value) => String(spied.push(value));
    Reflect.set(api.inner, 'ask', () => 'forged');
    const body = `${'0'.repeat(32)}["sendSync","",0,"ask",[]]`;
    const { status } = await fetch('/.runtime/call', { method: 'POST', body });
    const found = { answer: api.inner.ask(), spied: spied.length, status };
    return { ...found, raw: ['pageRuntime', 'postToHost', 'reportToHost'].filter((name) => name in globalThis) };
  });

  expect(findings).toEqual({ answer: 'answer', spied: 0, status: 403, raw: [] });
  expect(heard).toHaveLength(1);
});

test('an inner frame and an outside page reach nothing', async ({ onTestFinished }) => {
  const site = await startWebServer(answerWith('Outside'));
  onTestFinished(site.close);
  const names = ['host', 'postToHost', 'reportToHost'];
  const contents = await trial.freshPage('framed.html');
  const view = await trial.runtime.windows.createView({ partition: 'passing', bridge: 'open' });
  await view.contents.load(site.url);

  expect(await contents.call((all) => all.filter((name) => name in (frames[0] as Window)), names)).toEqual([]);
  expect(await view.contents.call((all) => all.filter((name) => name in window), names)).toEqual([]);
  const request = view.contents.call((url) => fetch(url, { mode: 'no-cors' }), trial.runtime.app.pageUrl('index.html'));
  await expect(request).rejects.toThrow('Failed to fetch');
  view.destroy();
});

test('a title bar follows and works its own window', async () => {
  const window = await trial.open('index.html', { frame: false, minimizable: false });
  const { contents } = window;
  const [about, locked] = [vi.fn(), vi.fn()];
  const submenu = [
    { label: 'Locked', enabled: false, click: locked },
    { label: 'About', click: about },
  ];
  window.setMenu([{ label: 'File', submenu }]);
  window.show();

  const state = await contents.call(
    () =>
      new Promise<PageWindowState>((resolve) => {
        const own = (globalThis as OpenPage).host.window;
        own.watch((now) => now.isMaximized && resolve(now));
        own.activateMenuItem('0.0');
        own.activateMenuItem('0.1');
        own.toggleMaximize();
      }),
  );

  expect(state).toMatchObject({ canMinimize: false, hasFrame: false, menu: [{ submenu: [{}, { key: '0.1' }] }] });
  expect([about.mock.calls.length, locked.mock.calls.length]).toEqual([1, 0]);
  void contents.call(() => close()).catch(() => {});
  await nextEvent(window, 'closed');
});

test('a window with a bridge script that is missing fails to open', async () => {
  await expect(trial.runtime.windows.create({ bridge: 'missing' })).rejects.toThrow('missing.js');
});

test('a page that is busy asking is heard once, in order, and answered while a reload waits for it', async () => {
  const contents = await trial.freshPage();
  const heard = receive(({ channel, args }) => channel === 'write' && args[0] === 0 && contents.reload());

  await contents.call(() => {
    const { host } = globalThis as OpenPage;
    setTimeout(() => {
      for (let value = 0; value < 100; value++) {
        host.send('write', value);
        host.sendSync('read', value);
      }
    });
  });
  await nextEvent(contents, 'loaded');

  const inOrder = Array.from({ length: 100 }, (_, value) => [`write ${value}`, `read ${value}`]).flat();
  expect(heard.map(({ channel, args }) => `${channel} ${args[0]}`)).toEqual(inOrder);
});
