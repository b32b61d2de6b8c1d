// What the browser does but does not promise, one test each: an update that ends one of them fails here.
import { expect, onTestFinished, test } from 'vitest';
import { nextEvent } from '../../../common/Emitter';
import { COLOR, stageOnDisplay } from '../../../testing/displayTrial';
import { handOverCommandLine } from '../../engine/instanceSocket';
import { pixelsOf } from '../../pixels';
import { EVENT_MASK } from './XConnection';

const stage = stageOnDisplay();

test('the instance socket opens a window without tabs', async () => {
  const engine = await stage.trial.runtime.sessions.default.engine();
  const request = () => handOverCommandLine(engine.folder, ['--test-type', '--app=data:text/html,']);

  const { link, targetId } = await engine.openPage(request);

  const expression = 'matchMedia("(display-mode: standalone)").matches';
  await expect.poll(async () => (await link.send('Runtime.evaluate', { expression })).result.value).toBe(true);
  engine.browser.tell('Target.closeTarget', { targetId });
});

test('a new window is known by its size, and paints while nobody sees it', async () => {
  const { x } = stage.user;
  const sizes: string[] = [];
  x.tell('ChangeWindowAttributes', x.root, { eventMask: EVENT_MASK.substructure });
  onTestFinished(x.on('created', (_, { width, height }) => sizes.push(`--window-size=${width},${height}`)));

  const { contents } = await stage.trial.open('red.html', { bounds: { x: 0, y: 0, width: 500, height: 500 } });

  const { commandLine } = await contents.engine.browser.send('SystemInfo.getInfo');
  expect(sizes.some((size) => commandLine.includes(size))).toBe(true);
  await expect.poll(() => contents.call(() => performance.getEntriesByName('first-paint').length)).toBe(1);
  expect(await stage.user.windowTitles()).toEqual([]);
  expect(await stage.user.colorAt(250, 250)).toBe(COLOR.desk);
});

test("the system's close command can be refused, again and again and after a reload, unknown to the page", async () => {
  const window = await stage.showMain();
  const { contents } = window;
  const stopRefusing = window.on('closing', (request) => request.refuse());
  const closeByKey = () => Promise.all([nextEvent(window, 'closing'), stage.user.does('key alt+F4')]);
  const countUnloads = () => Number(sessionStorage.unloads ?? 0);
  await contents.call(() =>
    addEventListener(
      'beforeunload',
      () => void sessionStorage.setItem('unloads', `${+(sessionStorage.unloads ?? 0) + 1}`),
    ),
  );

  await closeByKey();
  await contents.call(() => location.assign('#chats'));
  await closeByKey();
  expect(await contents.call(countUnloads)).toBe(0);
  await Promise.all([nextEvent(contents, 'loaded'), contents.reload()]);
  expect(await contents.call(countUnloads)).toBe(1);
  await Promise.all([nextEvent(contents, 'loaded'), contents.call(() => void setTimeout(() => location.reload()))]);
  await contents.call(countUnloads);
  await closeByKey();
  await stage.sees(400, 400, COLOR.page);

  stopRefusing();
  await Promise.all([nextEvent(window, 'closed'), stage.user.does('key alt+F4')]);
});

test('the capture switch shares the chosen window or screen without a question, with the chosen page only', async () => {
  const { capture } = stage.trial.runtime;
  const red = await stage.trial.open('red.html', {
    title: 'Red',
    frame: false,
    bounds: { x: 900, y: 0, width: 400, height: 300 },
  });
  red.show();
  const { contents } = await stage.showMain();
  await stage.sees(1000, 100, COLOR.red);
  const share = async () => {
    const [track] = (await navigator.mediaDevices.getDisplayMedia({ video: true })).getVideoTracks();
    const id = track?.label;
    track?.stop();
    return id?.split(':').slice(0, 2).join(':');
  };

  const [screen, redSource] = await capture.sources({
    types: ['screen', 'window'],
    thumbnailSize: { width: 40, height: 40 },
  });
  if (!screen || !redSource) throw new Error('Sources are missing');
  const thumbnail = await pixelsOf(redSource.thumbnail);
  expect([redSource.name, thumbnail.width, thumbnail.height, thumbnail.data.toString('hex', 0, 4)]).toEqual([
    'Red',
    40,
    30,
    'ff0000ff',
  ]);

  await contents.session.shareScreen(contents, redSource, { withSound: false });
  expect(`${await contents.call(share)}:0`).toBe(redSource.id);
  await contents.session.shareScreen(contents, screen, { withSound: false });
  expect(await contents.call(share)).toMatch(/^screen:/);

  await expect(red.contents.call(share)).rejects.toThrow('Permission denied');
  const fromFrame = () =>
    document.body.appendChild(document.createElement('iframe')).contentWindow?.navigator.mediaDevices.getDisplayMedia();
  await expect(contents.call(fromFrame)).rejects.toThrow('Permission denied');
});

test("the browser's bar about a shared screen is taken from the desktop, and the share goes on", async () => {
  const { user, trial } = stage;
  const { contents } = await stage.showMain();
  const [screen] = await trial.runtime.capture.sources({ types: ['screen'] });
  if (!screen) throw new Error('There is no screen');
  await contents.session.shareScreen(contents, screen, { withSound: false });
  await contents.call(async () => {
    Object.assign(globalThis, { shared: await navigator.mediaDevices.getDisplayMedia({ video: true }) });
  });

  // A window that the manager has let go of lies on the root again.
  const titlesOnRoot = async () => {
    const { children } = await user.x.ask<{ children: number[] }>('QueryTree', user.x.root);
    return Promise.all(children.map(async (id) => String(await user.x.property(id, '_NET_WM_NAME'))));
  };
  await expect.poll(titlesOnRoot).toContainEqual(expect.stringContaining('http://app.localhost'));
  expect(await user.windowTitles()).toEqual(['Main']);
  expect(await contents.call(() => (globalThis as unknown as { shared: MediaStream }).shared.active)).toBe(true);
});
