import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import {
  RemoteControlCommand as Command,
  RemoteControlEvent as Event,
  RemoteControlClientServiceEvent,
  RemoteControlSocket as Socket,
} from '../../../shared/channels';
import { createDeferred, type Deferred } from '../../../shared/createDeferred';
import { LANGUAGES } from '../../../shared/records';
import { container, TYPES } from '../../shell/container';
import { sentTo, settle, TestHost } from '../../testing/startHost';
import { KeyCombinationObserver, PRESSED_CTRL, RELEASED_CTRL } from './KeyCombinationObserver';
import { letterboxed } from './letterboxed';
import { click, FakeInputService, fieldsOf, keyDown, RELEASE, RUNNING, recordOf } from './testing/FakeInputService';

const VIDEO = { width: 1920, height: 1080 };
const until = <Value>(read: () => Value) => expect.poll(read);

afterEach(() => void vi.useRealTimers());

/** A Windows workstation. The test plays its page, and through that the server and the peer. */
async function workstation({ platform = 'win32' as 'win32' | 'linux', service = 'RUNNING' } = {}) {
  const input = await FakeInputService.start();
  const host = new TestHost({ platform, settings: { APP_LANGUAGE: LANGUAGES[1] } });
  const commands: string[] = [];
  void host.runtime.app.whenReady().then(() => {
    container.rebind(TYPES.PipePath).toConstant((name) => join(input.folder, name));
    container.rebind(TYPES.CommandRunner).toConstant((line) => {
      commands.push(line);
      if (service === 'absent') throw new Error('no such service');
      return Buffer.from(service);
    });
  });
  const answers: Deferred<number>[] = [];
  host.runtime.dialogs.script.message = () => answers[answers.push(createDeferred()) - 1] as Deferred<number>;
  await host.start();
  const { page, main } = host;
  main.unmaximize();
  main.setBounds({ x: 100, y: 100, width: 1600, height: 932 });
  const sent = (channel: string) => sentTo(main, channel).map(([first]) => first);

  const admit = () => {
    page.send(Socket.onConnect);
    page.send(Socket.onAuth);
  };
  const share = async () => {
    page.send(Event.StartShared, '1');
    admit();
    // Until the pipes are open, a request is declined without a question.
    await until(() => {
      if (answers.length === 0) page.send(Socket.onControlRequest, { masterClientId: 'anna' });
      return answers;
    }).toHaveLength(1);
    main.contents.sent.length = 0;
  };
  const beControlled = async () => {
    await share();
    answers[0]?.resolve(0);
    await until(() => sent(Socket.emitControlResponse)).toEqual([{ accepted: true }]);
  };
  const control = async () => {
    page.send(Event.Request, 'ben', VIDEO);
    admit();
    await until(() => sent(Socket.emitControlRequest)).toEqual([{ slaveClientId: 'ben' }]);
    page.send(Socket.onControlResponse, { accepted: true });
  };
  const command = (fields: number[]) => page.send(Socket.onControlCommand, { command: [...recordOf(fields)] });
  const forwarded = () =>
    sent(Socket.emitControlCommand).map((payload) => fieldsOf((payload as { command: number[] }).command));
  return { host, page, main, input, commands, answers, sent, admit, share, beControlled, control, command, forwarded };
}

type Workstation = Awaited<ReturnType<typeof workstation>>;

test('only input between a click into the video and a click beside it goes to the peer', async () => {
  const { control, input, forwarded, sent } = await workstation();
  await control();

  await input.report(keyDown(65), click(1700, 1032), keyDown(66), [2, 512, 0, 582, -120], click(99, 582), keyDown(67));
  await input.report(click(900, 582));

  await until(forwarded).toEqual([
    click(1_000_000, 1_000_000),
    keyDown(66),
    [2, 512, 0, 500_000, -120],
    RELEASE,
    click(500_000, 500_000),
  ]);
  expect(sent(Command.ACCEPTED)).toEqual([true]);
  expect(sent(RemoteControlClientServiceEvent.runningStateChanged)).toEqual([true, false, true]);
  await until(() => input.injected).toEqual([RUNNING, RELEASE, RUNNING]);
});

test('a click lands where it is seen also after the peer has turned the screen', async () => {
  const { control, input, forwarded, page } = await workstation();
  await control();
  page.send('controlledScreenSize', { width: 1080, height: 1080 });
  await input.report(click(450, 132));
  await until(forwarded).toEqual([click(0, 0)]);
});

test('losing the focus or the picture pauses, and a click starts nothing without the focus or under the tools', async () => {
  const { control, input, forwarded, page, main, host } = await workstation();
  await control();
  await input.report(click(900, 582));
  await until(forwarded).toHaveLength(1);

  main.hide();
  await input.report(click(100, 132));
  main.show();
  page.send('isToolsVisible', true);
  await input.report(click(100, 132));
  page.send('isToolsVisible', false);
  await input.report([7], click(1700, 132));

  await until(forwarded).toEqual([click(500_000, 500_000), RELEASE, click(1_000_000, 0)]);
  page.send(Event.Pause);
  expect(forwarded().slice(3)).toEqual([RELEASE]);
  expect(host.log()).toContain('Unsupported device id: 7');
});

test("a peer's input reaches the service only after Yes, mapped onto the shared display", async () => {
  const { share, answers, command, page, input, sent, host } = await workstation();
  host.runtime.screens[0] = { ...host.runtime.displays.primary(), bounds: { x: -1920, y: 10, ...VIDEO } };
  await share();
  command(keyDown(65));
  page.send(Socket.onControlRequest, { masterClientId: 'carl' });
  expect(sent(Socket.emitErrorMessage)).toEqual([{ message: 'Protocol violation!' }, { message: 'Client busy!' }]);

  answers[0]?.resolve(0);
  await until(() => sent(Command.START)).toHaveLength(1);
  page.send(Socket.onControlCommand, { command: [...recordOf(keyDown(66))].slice(1) });
  page.send(Socket.onControlCommand, { command: Array(40).fill(256) });
  command(click(500_000, 500_000));
  command(keyDown(67));

  await until(() => input.injected).toEqual([click(-960, 550), keyDown(67)]);
  expect(host.log()).toContain('A command of 39 values');
  expect(host.runtime.dialogs.messages).toMatchObject([
    { detail: 'Allow remote control?', buttons: ['Yes', 'No'], defaultButton: 1, isUnasked: true },
  ]);
});

test('a late Yes for a requester who has left does not admit the next one', async () => {
  const { share, answers, page, sent } = await workstation();
  await share();
  page.send(Socket.onPairDisconnected);
  page.send(Socket.onControlRequest, { masterClientId: 'carl' });

  answers[0]?.resolve(0);
  await settle();
  answers[1]?.resolve(1);

  await until(() => sent(Socket.emitControlResponse)).toEqual([{ accepted: false }]);
  expect(sent(Command.START)).toEqual([]);
});

test('the end of the sharing takes the question back, and a Yes of that moment admits nobody, ever', async () => {
  const { share, answers, command, page, input, sent, host } = await workstation();
  await share();
  page.send(Event.StopShared);
  expect(host.runtime.dialogs.messages[0]?.signal?.aborted).toBe(true);
  answers[0]?.resolve(0);
  await settle();
  command(keyDown(65));
  const counts = [Command.START, Socket.emitControlResponse, Socket.emitClose].map((name) => sent(name).length);
  expect(counts).toEqual([0, 0, 1]);
  expect(input.injected).toEqual([]);

  // The next sharing is another matter.
  answers.length = 0;
  await share();
  expect(answers).toHaveLength(1);
});

test.each<[string, (station: Workstation) => unknown, staysConnected: boolean]>([
  ["the peer's stop", ({ page }) => page.send(Socket.onControlStop), true],
  ["the peer's leaving", ({ page }) => page.send(Socket.onPairDisconnected), true],
  ['an own stop', ({ page }) => [page.send(Event.Stop), page.send(Socket.emitControlStop)], true],
  ['the end of sharing', ({ page }) => [page.send(Event.StopShared), page.send(Socket.emitControlStop)], false],
  ['a lost line', ({ page }) => page.send(Socket.onDisconnect), false],
  ['an error', ({ page }) => page.send(Socket.onErrorMessage, { message: 'no' }), false],
  ['going offline', ({ page }) => page.send('offline'), false],
  ['a reload', ({ main }) => main.contents.reload(), false],
])('a held key is released by %s', async (_how, end, staysConnected) => {
  const station = await workstation();
  await station.beControlled();
  station.command(keyDown(162));

  end(station);

  await until(() => station.input.injected).toEqual([keyDown(162), RELEASE]);
  expect(station.sent(Socket.emitClose)).toHaveLength(staysConnected ? 0 : 1);
});

test.each<[string, (station: Workstation) => unknown, isStillShared: boolean]>([
  ['a lost line', ({ page }) => page.send(Socket.onDisconnect), true],
  ['going offline', ({ page }) => page.send('offline'), true],
  ["a peer's complaint", ({ page }) => page.send(Socket.onErrorMessage, { message: 'no' }), true],
  ['a No to an own request', ({ page }) => page.send(Socket.onControlResponse, { accepted: false }), true],
  ['the end of the sharing while the line is down', ({ page }) => page.send(Event.StopShared), false],
  ['a reload', ({ main }) => main.contents.reload(), false],
])('after %s a shared display can be asked for again, and no other', async (_what, happen, isStillShared) => {
  const station = await workstation();
  const { share, page, sent, admit, answers } = station;
  await share();
  answers[0]?.resolve(1);
  await until(() => sent(Socket.emitControlResponse)).toHaveLength(1);
  page.send(Event.Request, 'ben', VIDEO);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  if (!isStillShared) page.send(Socket.onDisconnect);
  happen(station);
  // The first try finds no line yet.
  await vi.advanceTimersByTimeAsync(5000);
  page.send(Socket.onConnectionError, {});
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();

  expect(sent(Socket.emitConnect)).toHaveLength(isStillShared ? 2 : 0);
  if (!isStillShared) return;
  admit();
  await until(() => {
    if (answers.length === 1) page.send(Socket.onControlRequest, { masterClientId: 'carl' });
    return answers;
  }).toHaveLength(2);
});

test('a stopped input service is started once, however often the connection is tried', async () => {
  const { page, sent, commands } = await workstation({ service: 'STOPPED' });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  page.send(Event.StartShared, '1');
  for (let tries = 1; tries <= 3; tries++) {
    expect(sent(Socket.emitConnect)).toHaveLength(tries);
    page.send(Socket.onConnectionError, {});
    await vi.advanceTimersByTimeAsync(5000);
  }
  expect(commands.filter((command) => command.includes('sc start'))).toHaveLength(1);
});

test('whoever is asked for their screen as they ask for another hears that theirs was not asked for', async () => {
  const { share, page, sent, answers } = await workstation();
  await share();
  page.send(Event.Request, 'ben', VIDEO);
  expect(sent(Command.ERROR)).toMatchObject([{ message: 'Protocol violation!' }]);
  answers[0]?.resolve(0);
  await until(() => sent(Command.START)).toHaveLength(1);
});

test.each([
  ['late', true],
  ['never', false],
])('a new control goes on when the server acknowledges %s that the last one has ended', async (_when, isAnswered) => {
  const { control, page, sent } = await workstation();
  await control();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  page.send(Event.Stop);
  page.send(Event.Request, 'carl', VIDEO);
  if (isAnswered) page.send(Socket.emitControlStop);
  await vi.advanceTimersByTimeAsync(1000);
  page.send(Socket.onControlResponse, { accepted: true });
  await vi.advanceTimersByTimeAsync(5000);
  expect([sent(Command.ACCEPTED), sent(Command.STOP), sent(Socket.emitClose)]).toEqual([[true, true], [], []]);
});

test.each([
  ['has stopped, too', Socket.onControlStop],
  ['leaves', Socket.onPairDisconnected],
] as const)('when the peer of an ended control %s, whom the user asks next hears nothing', async (_case, news) => {
  const { control, page, sent } = await workstation();
  await control();
  page.send(Event.Stop);
  page.send(Event.Request, 'carl', VIDEO);
  page.send(news);
  page.send(Socket.emitControlStop);
  page.send(Socket.onControlResponse, { accepted: true });
  expect([sent(Socket.emitErrorMessage), sent(Command.ACCEPTED)]).toEqual([[], [true, true]]);
});

test('whoever is asked after a stop that the server never acknowledges, and then leaves, ends the question', async () => {
  const { control, page, sent } = await workstation();
  await control();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  page.send(Event.Stop);
  page.send(Event.Request, 'carl', VIDEO);
  await vi.advanceTimersByTimeAsync(5000);
  page.send(Socket.onPairDisconnected);
  expect(sent(Command.ERROR)).toHaveLength(1);
});

test('a request whose peer leaves fails, also beside a shared display', async () => {
  const { share, answers, page, sent } = await workstation();
  await share();
  answers[0]?.resolve(1);
  await until(() => sent(Socket.emitControlResponse)).toHaveLength(1);
  page.send(Event.Request, 'ben', VIDEO);
  page.send(Socket.onPairDisconnected);
  expect([sent(Command.ERROR).length, sent(Socket.emitClose).length]).toEqual([1, 1]);
});

test.each([Socket.onDisconnect, 'offline'] as const)(
  'the page hears at once that "%s" has ended its control',
  async (event) => {
    const { control, page, sent } = await workstation();
    await control();
    page.send(event);
    expect(sent(Command.STOP)).toHaveLength(1);
  },
);

test('a stop that the server does not acknowledge is done after five seconds', async () => {
  const { control, page, sent } = await workstation();
  await control();
  vi.useFakeTimers();
  page.send(Event.Stop);

  await vi.advanceTimersByTimeAsync(4999);
  expect(sent(Command.STOP)).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect([sent(Command.STOP).length, sent(Socket.emitClose).length]).toEqual([1, 1]);
});

test.each<[string, (station: Workstation) => unknown]>([
  ['Server connection error', () => vi.advanceTimersByTimeAsync(15_000)],
  ['Server connection error', ({ page }) => page.send(Socket.onDisconnect)],
  ['Authorisation error', ({ page }) => page.send(Socket.onConnectionError, { description: { message: 'got 401' } })],
  ['Service not running', ({ input, admit }) => [input.stop(), admit()]],
])('a request whose connection fails says "%s", and the next one connects anew', async (message, fail) => {
  const station = await workstation();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  station.page.send(Event.Request, 'ben', VIDEO);
  await fail(station);
  vi.useRealTimers();

  await until(() => station.sent(Command.ERROR)).toMatchObject([{ message }]);
  station.page.send(Event.Request, 'ben', VIDEO);
  expect(station.sent(Socket.emitConnect)).toHaveLength(2);
});

test('a request that is withdrawn while its connection opens is never sent', async () => {
  const { page, admit, control, sent } = await workstation();
  page.send(Event.Request, 'carl', VIDEO);
  admit();
  page.send(Event.Stop);

  await control();
  expect(sent(Command.ERROR)).toEqual([]);
});

test('a missing input service is said in a box, a stopped one is started, and other systems do nothing', async () => {
  const absent = await workstation({ service: 'absent' });
  absent.page.send(Event.Request, 'ben', VIDEO);
  const message = 'Windows service does not exist or is not running';
  await until(() => absent.sent(Command.ERROR)).toMatchObject([{ message }]);
  expect(absent.host.runtime.dialogs.messages).toMatchObject([{ kind: 'error', message }]);

  const stopped = await workstation({ service: 'STOPPED' });
  stopped.page.send(Event.StartShared, '1');
  expect(stopped.commands.at(-1)).toContain('sc start RemoteControlService');

  const linux = await workstation({ platform: 'linux' });
  linux.page.send(Event.Request, 'ben', VIDEO);
  expect([linux.commands, linux.sent(Socket.emitConnect)]).toEqual([[], []]);
});

test.each([
  ['Ctrl, Alt, Enter', 1, '162:256 164:256 13:256'],
  ['Alt, Ctrl, Enter', 1, '164:260 162:256 13:256'],
  ['Shift in between', 0, '162:256 164:256 160:256 13:256'],
  ['a key released at once', 0, '162:256 164:256 13:256 13:257'],
  ['the right-hand keys', 0, '163:256 165:256 13:256'],
])('%s pauses %i times', (_keys, expected, records) => {
  vi.useFakeTimers();
  const pause = vi.fn();
  for (const keys of [PRESSED_CTRL, RELEASED_CTRL]) {
    const observer = new KeyCombinationObserver(keys, pause);
    for (const record of records.split(' ')) observer.handleKey(...(record.split(':').map(Number) as [number, number]));
  }
  vi.advanceTimersByTime(100);
  expect(pause).toHaveBeenCalledTimes(expected);
});

test.each([
  [VIDEO, { x: 100, y: 201, width: 1000, height: 563 }],
  [
    { width: 600, height: 1200 },
    { x: 400, y: 82, width: 400, height: 800 },
  ],
  [{ width: 0, height: 0 }, null],
  [{ width: 1920, height: 0 }, null],
])('a video of %j lies at %j', (video, expected) => {
  expect(letterboxed(video, { x: 100, y: 82, width: 1000, height: 800 })).toEqual(expected);
});
