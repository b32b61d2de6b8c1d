/*
 * Drives the host on the in-memory runtime through its small windows: the call request, the source
 * picker, the about window and the release notes. The tests play both sides: host.page speaks as
 * the messenger, while a small window's own contents.page speaks as the page within it. Results
 * are read from the window states, the messages that sentTo collects and the filling. Windows are
 * built asynchronously, so settle comes between a message and its effect; where it is left out
 * between two messages, the second is meant to overtake the work of the first.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { MemoryWindow } from '../../../runtime/memory';
import { createDeferred } from '../../../shared/createDeferred';
import { fillingOf, type HostOptions, sentTo, settle, startHost, type TestHost } from '../../testing/startHost';
import { AboutWindow } from './AboutWindow';
import { ReleaseNotesWindow } from './ReleaseNotesWindow';

/**
 * Settles first, because the window is built in answer to a message. If none shows the page, the
 * test fails here with the page's name instead of later on undefined.
 */
async function windowOf(host: TestHost, page: string): Promise<MemoryWindow> {
  await settle();
  const window = host.runtime.windowShowing(page);
  if (!window) throw new Error(`No window shows ${page}`);
  return window;
}

describe('the call request', () => {
  // The space in the avatar's name has to arrive as %20 in the address that the request page gets.
  const call = {
    confId: 'first',
    confName: 'Ben',
    confAvatar: 'ben 1.png',
    confUsersCount: '2 участника',
    confIsIncoming: true,
  };

  // Leaves the incoming call "first" ringing in an open request window. The avatar's address is
  // built on the server address set here.
  async function ring() {
    const host = await startHost({ settings: { APP_SERVER_ADDRESS: 'https://chat.example' } });
    host.page.send('conference-start-call', call);
    return { host, request: await windowOf(host, 'call-request.html') };
  }

  test('is filled, comes in front without the keyboard, and its answer brings back the main window', async () => {
    const { host, request } = await ring();
    expect(sentTo(request, 'set-conference-data')).toEqual([
      [
        {
          confId: 'first',
          confName: 'Ben',
          confUsersCount: '2 участника',
          confAvatar: 'https://chat.example/api/v2/avatar/ben%201.png',
        },
      ],
    ]);
    expect(fillingOf(request)?.texts.participants_title).toBe('2 участника');
    expect([request.state, host.main.state]).toMatchObject([
      { isVisible: true, isFocused: false },
      { isFocused: true },
    ]);
    // Spied on only after the request has appeared, so the one counted call comes from minimizing
    // the main window: the request is shown once more, still without the focus.
    const showAgain = vi.spyOn(request, 'showAside');
    host.main.minimize();
    expect([showAgain.mock.calls.length, request.state.isFocused]).toEqual([1, false]);

    // One press does three things: it closes the request, restores the minimized main window and
    // passes the arguments on to the messenger unchanged.
    request.contents.page.send('conference-answer-voice', 'true', 'first');
    expect([request.state.isClosed, host.main.state.isMinimized]).toEqual([true, false]);
    expect(sentTo(host.main, 'conference-answer-voice')).toEqual([['true', 'first']]);
  });

  test('closed by the user leaves the call to the page, and the next one rings and can be declined', async () => {
    const { host, request } = await ring();
    request.close();
    // The page hears true when the request appears and false when the user closes it, so it knows
    // when the call is no longer shown elsewhere.
    expect(sentTo(host.main, 'conference-request-shown')).toEqual([[true], [false]]);
    host.main.hide();
    host.page.send('conference-start-call', call);
    const next = await windowOf(host, 'call-request.html');
    // The last click in the window of a call that is over says nothing about the next one.
    const earlier = await host.runtime.windows.create({ bridge: 'call-request' });
    earlier.contents.page.send('conference-discard', 'true', 'first');
    earlier.destroy();
    // The earlier window has sent the same channel and arguments as the real decline below, so
    // only the sending window can make the difference.
    expect(next.state.isClosed).toBe(false);
    next.contents.page.send('conference-discard', 'true', 'first');
    expect(host.runtime.windows.all()).toHaveLength(1);
    expect(sentTo(host.main, 'conference-discard')).toEqual([['true', 'first']]);
  });

  test('that cannot be built is left to the page, whose window comes into sight without the keyboard', async () => {
    const host = await startHost();
    host.main.hide();
    // Rejects once and only after the start, so the main window already exists and the failure
    // hits the request window.
    vi.spyOn(host.runtime.windows, 'create').mockRejectedValueOnce(new Error('no display'));
    host.page.send('conference-start-call', call);
    await settle();
    expect(sentTo(host.main, 'conference-request-shown')).toEqual([[false]]);
    expect(host.main.state).toMatchObject({ isVisible: true, isFocused: false });
  });

  test('goes when the page in which it rang is loaded again', async () => {
    const { host, request } = await ring();
    host.main.contents.reload();
    await settle();
    expect(request.state.isClosed).toBe(true);
  });

  test('does not appear for an outgoing call, nor for one that ends while its window is being built', async () => {
    // No settle between these messages: the end of the call arrives while its window is still
    // being built. The outgoing call after it must not bring that window into sight either.
    const host = await startHost();
    host.page.send('conference-start-call', call);
    host.page.send('conference-end-call', 'true');
    host.page.send('conference-start-call', { ...call, confIsIncoming: false });
    await settle();
    // Only visible windows count, so one that was built and stayed hidden would not fail this.
    expect(host.runtime.windows.all().filter(({ state }) => state.isVisible)).toEqual([host.main]);
  });

  test('serves whoever rings and hangs up again and again, and takes a press only for the call that it shows', async () => {
    // settle runs on process.nextTick, which stays real, so the host's work goes on while its
    // timers move only by advanceTimersByTime.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const { host, request } = await ring();
    // Spied on after the first ring, so an empty list of calls at the end means that the window of
    // "first" has served the later calls, too.
    const create = vi.spyOn(host.runtime.windows, 'create');
    // Each round ends a call, lets 400 ms pass and rings again. Three rounds make 1200 ms, longer
    // than the 1000 ms that suffice at the end to remove the window, so a countdown left running
    // from the first round would have closed it by then.
    for (const confId of ['second', 'third', 'last']) {
      host.page.send('conference-end-call', 'true');
      request.contents.page.send('conference-answer-voice', 'true', 'first');
      vi.advanceTimersByTime(400);
      host.page.send('conference-start-call', { ...call, confId });
      // A press for "first" comes once between the calls and once while another is ringing.
      // Neither may reach the messenger, or it would answer or decline the wrong call.
      request.contents.page.send('conference-discard', 'true', 'first');
      await settle();
    }
    expect(sentTo(request, 'set-conference-data').at(-1)).toMatchObject([{ confId: 'last' }]);
    expect([create.mock.calls, request.state.isVisible]).toEqual([[], true]);
    expect(host.main.contents.sent.map(({ channel }) => channel)).not.toContain('conference-answer-voice');
    expect(host.main.contents.sent.map(({ channel }) => channel)).not.toContain('conference-discard');

    host.page.send('conference-end-call', 'true');
    // With no new call after the last one has ended, the kept window goes as well.
    vi.advanceTimersByTime(1000);
    expect(host.runtime.windows.all()).toEqual([host.main]);
  });
});

describe('the source picker', () => {
  const cancel = { command: 'cancel-share' };
  const source = { id: 'screen:0:0', name: 'Screen', displayId: '1', thumbnail: { png: Uint8Array.of(1, 2, 3) } };

  // The sources have to be in place before the page asks for the picker. The window returned is
  // loaded but still hidden, as its page has not yet sent desktop-capture-ready.
  async function openPicker(options?: HostOptions) {
    const host = await startHost(options);
    host.runtime.captureSources = [source];
    host.page.send('to-main', { command: 'render-start-share' });
    return { host, picker: await windowOf(host, 'desktop-capture.html') };
  }

  test.each([
    ['linux', ['checkbox-holder'], undefined],
    ['win32', [], 'Также поделиться звуком системы:'],
  ] as const)('on %s shows once its own page has listed the sources', async (platform, removedIds, label) => {
    const { host, picker } = await openPicker({ platform });
    // "Screen" reaches the page under a Russian name, and the thumbnail bytes 1, 2, 3 become the
    // base64 text AQID.
    expect(await picker.contents.page.invoke('capture-sources-get', { types: ['screen'] })).toEqual([
      { id: 'screen:0:0', name: 'Весь экран', display_id: '1', thumbnailDataUrl: 'data:image/png;base64,AQID' },
    ]);
    // Another window with the same bridge reports ready, which must not show this picker.
    (await host.runtime.windows.create({ bridge: 'desktop-capture' })).contents.page.send('desktop-capture-ready');
    await settle();
    expect(picker.state.isVisible).toBe(false);

    picker.contents.page.send('desktop-capture-ready');
    await settle();
    expect(picker.state.isVisible).toBe(true);
    // On Linux the holder of the sound checkbox is removed, so there is no label to fill. On
    // Windows nothing is removed and the label has its text.
    expect(fillingOf(picker)?.removedIds).toEqual(removedIds);
    expect(fillingOf(picker)?.texts['checkbox-label']).toBe(label);
  });

  test('stays hidden until its page has painted the texts', async () => {
    const { picker } = await openPicker();
    const painted = createDeferred();
    // The first call into the page fills it and resolves at once; the second, which waits for the
    // painting, is held open. The order of the two mocks has to follow that of showFilledWindow.
    vi.spyOn(picker.contents, 'call').mockResolvedValueOnce(undefined).mockReturnValueOnce(painted);
    picker.contents.page.send('desktop-capture-ready');
    await settle();
    expect(picker.state.isVisible).toBe(false);

    painted.resolve();
    await settle();
    expect(picker.state.isVisible).toBe(true);
  });

  test('takes on a theme that is chosen while it is open', async () => {
    const { host, picker } = await openPicker();
    host.page.send('set-initial-theme', 'dark');
    expect(picker.contents.calls.at(-1)?.args).toEqual(['dark']);
  });

  test('grants the chosen source to the main page alone', async () => {
    const { host, picker } = await openPicker();
    const choice = { command: 'start-share', captureId: source.id, isSoundEnabled: true };
    picker.contents.page.send('to-main', choice);
    // Closed straight after the choice, without a settle: the closing must neither undo the choice
    // nor send a cancel after it.
    picker.close();
    await settle();
    expect(sentTo(host.main, 'capture')).toEqual([[choice]]);
    expect(host.runtime.sessions.default.sharedScreen).toMatchObject({ source, withSound: true });
    // Compared by identity, since the grant has to name the very contents of the main window.
    expect(host.runtime.sessions.default.sharedScreen?.to).toBe(host.main.contents);
  });

  test.each([
    ['it is closed without a word', undefined],
    ['it is cancelled', cancel],
    ['the chosen window is gone', { command: 'start-share', captureId: 'window:9:0' }],
  ])('tells the conference "cancel" exactly once when %s', async (_name, command) => {
    const { host, picker } = await openPicker();
    // The third case picks window:9:0 while the runtime offers only screen:0:0. The window is
    // closed in each case, so a command that has already led to a cancel must not be followed by a
    // second one.
    if (command) picker.contents.page.send('to-main', command);
    picker.close();
    await settle();
    expect(sentTo(host.main, 'capture')).toEqual([[cancel]]);
    expect(host.runtime.sessions.default.sharedScreen).toBeUndefined();
  });

  const withdrawal = { command: 'withdraw-share' };

  // The middle column lists what the conference should hear: nothing when the page withdraws or is
  // loaded anew, one cancel when the main window is closed.
  test.each<[string, answers: object[], end: (host: TestHost) => void]>([
    ['the call ends', [], ({ page }) => page.send('to-main', withdrawal)],
    ['the page is loaded again', [], ({ main }) => main.contents.reload()],
    ['the messenger is closed', [cancel], ({ main }) => main.close()],
  ])('goes when %s', async (_name, answers, end) => {
    const { host, picker } = await openPicker();
    end(host);
    await settle();
    expect(picker.state.isClosed).toBe(true);
    expect(sentTo(host.main, 'capture')).toEqual(answers.map((answer) => [answer]));
  });

  test('of a call that is over is not heard any more, and the next call gets its own', async () => {
    const { host, picker: first } = await openPicker();
    const choice = { command: 'start-share', captureId: source.id, isSoundEnabled: false };
    // The choice is withdrawn before anything has settled, so the grant must not go through once
    // its call is over. The next request is withdrawn while its picker is being built, and the
    // third one stands.
    first.contents.page.send('to-main', choice);
    host.page.send('to-main', withdrawal);
    host.page.send('to-main', { command: 'render-start-share' });
    host.page.send('to-main', withdrawal);
    host.page.send('to-main', { command: 'render-start-share' });
    await settle();
    // The main window and the picker of the third request; those of the two withdrawn ones are
    // gone.
    expect(host.runtime.windows.all()).toHaveLength(2);
    expect(sentTo(host.main, 'capture')).toEqual([]);
    expect(host.runtime.sessions.default.sharedScreen).toBeUndefined();

    // The same choice that was ignored from the first picker counts when it comes from the current
    // one.
    (await windowOf(host, 'desktop-capture.html')).contents.page.send('to-main', choice);
    await settle();
    expect(sentTo(host.main, 'capture')).toEqual([[choice]]);
  });

  test('is closed, and the user told, when the sources cannot be listed', async () => {
    const { host, picker } = await openPicker();
    // The cancel goes out before the error, so the user is still told of the failure but the
    // conference gets no second cancel.
    picker.contents.page.send('to-main', cancel);
    picker.contents.page.send('desktop-capture-error', 'no sources');
    await settle();
    expect(picker.state.isClosed).toBe(true);
    expect(host.runtime.dialogs.messages.map(({ detail }) => detail)).toEqual(['Демонстрация экрана недоступна']);
    expect(sentTo(host.main, 'capture')).toEqual([[cancel]]);
  });
});

test.each([
  [false, 'О программе'],
  [true, 'О программе(Отладка)'],
])('the about window (development run: %s) is titled %s and goes with the focus', async (isDevelopmentRun, title) => {
  const host = await startHost({ isDevelopmentRun });
  await AboutWindow.showAboutWindow(host.main);
  const about = await windowOf(host, 'about.html');
  expect([about.title, about.state.isVisible]).toEqual([title, true]);
  // Plays the loss of the focus, upon which the window closes itself.
  about.report({ isFocused: false });
  expect(about.state.isClosed).toBe(true);
});

test('release notes show with plain line breaks and quotes, and not at all without their file', async () => {
  const host = await startHost();
  await ReleaseNotesWindow.showWindow(host.main);
  // Without the file the page cannot be filled, so showFilledWindow logs the error and destroys
  // the window, which leaves the main one.
  expect(host.runtime.windows.all()).toHaveLength(1);
  expect(host.log()).toContain('[error] Failed to show release-notes.html');

  // Holds a Windows line end, escaped quotes and two spellings of the break tag. Each break
  // becomes a single \n, while the <b> stays as plain text.
  writeFileSync(join(host.runtime.app.folder('app'), 'release-notes.ru.md'), '1.0\r\n- \\"a\\"<BR />- <b>b<br>');
  await ReleaseNotesWindow.showWindow(host.main);
  expect(fillingOf(await windowOf(host, 'release-notes.html'))?.texts['release-notes-area']).toBe(
    '1.0\n- "a"\n- <b>b\n',
  );
});
