import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import type { HostBridge } from '../../app/shared/HostBridge';
import { expect, type RunningApp, test } from '../support';

test.scoped({ reusesPrograms: true });

declare const hostBridge: HostBridge;

const LOG_LINE = /^\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3}\] \[(main|renderer)\] \[(debug|info|warn|error)\] /;

const windowState = (app: RunningApp) =>
  app.inHost(({ container, TYPES }) => container.get(TYPES.ApplicationStateService).getMainWindow().state);

test('a first start shows the sign-in screen, and makes a log in which host, page and stray errors share one form', async ({
  launch,
}) => {
  const app = await launch({ settings: null });
  await app.button('Войти').waitFor();
  await app.page.evaluate(() => console.error('Two\nlines for /join/PRIVATE'));
  await app.inHost(() => void setTimeout(() => JSON.parse('stray')));

  await expect.poll(() => app.log()).toContain('[renderer] [error] lines for /join/***');
  await expect.poll(() => app.log()).toContain('[main] [error] Unhandled error: SyntaxError');
  expect(app.log()).toMatch(/\[info\] Application started\.\.\.\n.*\[info\] appId: \S/);
  expect(
    app
      .log()
      .trimEnd()
      .split('\n')
      .filter((line) => !LOG_LINE.test(line)),
  ).toEqual([]);
  expect(await windowState(app)).toMatchObject({ isVisible: true });

  // A closed window only hides; quitting ends the process and all that it started.
  await app.page.evaluate(() => window.close());
  await expect.poll(() => windowState(app)).toMatchObject({ isVisible: false, isClosed: false });
  expect(app.engineProcesses()).not.toEqual([]);
  await app.inHost(({ container, TYPES }) => {
    setImmediate(() => container.get(TYPES.ApplicationStateService).handleApplicationQuit());
  });
  expect(await app.host.ended).toBe(0);
  await expect.poll(() => app.engineProcesses()).toEqual([]);
});

test('a second start ends by itself and brings back the minimised window of the first', async ({ launch }) => {
  const app = await launch();
  await app.inHost(({ container, TYPES }) => container.get(TYPES.ApplicationStateService).getMainWindow().minimize());

  expect(await app.spawnHost().ended).toBe(0);
  await expect.poll(() => windowState(app)).toMatchObject({ isMinimized: false, isVisible: true, isFocused: true });
});

test('of two first starts at the same moment, one runs', async ({ world }) => {
  const app = world.install({ settings: null });
  const hosts = [app.spawnHost(), app.spawnHost()];
  onTestFinished(async () => void (await Promise.all(hosts.map((host) => host.signal('SIGKILL')))));

  expect(await Promise.race(hosts.map((host) => host.ended))).toBe(0);
  app.host = hosts.find((host) => host.isRunning) ?? app.host;
  await app.host.reported('started');
  expect(app.log().match(/Application started/g)).toHaveLength(1);
  expect(app.log().match(/saveSecretById/g)).toHaveLength(1);
});

test('a runtime that cannot start is told in one sentence', async ({ world }) => {
  const host = world.install({ display: ':9876' }).spawnHost();
  expect(await host.ended).toBe(1);
  await expect.poll(() => host.output).toMatch(/^Nerlo-Cordo cannot start\. .*display.*\n$/i);
});

test('the messenger reaches the server by relative addresses, and stays on its own page', async ({
  launch,
  server,
}) => {
  const app = await launch();
  expect(await app.page.evaluate(async () => (await fetch('api/v2/test')).status)).toBe(200);

  await app.page.evaluate((address) => {
    location.href = `${address}/away`;
  }, server.address);
  await expect.poll(() => app.inHost(({ desktop }) => desktop.opened)).toEqual([`${server.address}/away`]);
  expect(await app.page.evaluate(() => location.pathname)).toBe('/index.html');
});

test('a reset asked by the page relaunches with default settings and empty page storage, and Ctrl+C leaves no process', async ({
  launch,
}) => {
  const app = await launch();
  await app.page.evaluate(() => {
    localStorage.setItem('draft', 'See you at ten');
    hostBridge.ipc.send('ipc-reset-application-data-to-default-and-relaunch');
  });
  await app.host.reported('relaunch');
  expect(await app.host.ended).toBe(0);

  await app.start();
  expect(await app.page.evaluate(() => hostBridge.ipc.sendSync('i18n-event-get-language')?.code)).toBe('ru');
  expect(await app.page.evaluate(() => localStorage.getItem('draft'))).toBeNull();

  expect(await app.quit()).toBe(0);
  await expect.poll(() => app.engineProcesses()).toEqual([]);
});

test('a killed host takes its browser along; damaged files do not stop the next start, and without its starter that one quits', async ({
  launch,
}) => {
  const app = await launch();
  await app.kill();
  await expect.poll(() => app.engineProcesses()).toEqual([]);

  writeFileSync(join(app.userDataFolder, 'config.json'), '{"APP_WID');
  writeFileSync(join(app.userDataFolder, 'trusted-certs.bin'), 'rubbish');
  await app.start();
  await app.button('Войти').waitFor();
  expect(await windowState(app)).toMatchObject({ isVisible: true });
  expect(JSON.parse(readFileSync(join(app.userDataFolder, 'config.json'), 'utf8'))).toBeTypeOf('object');
  expect(existsSync(join(app.userDataFolder, 'trusted-certs.bin'))).toBe(false);

  await app.inHost(() => void setImmediate(() => process.disconnect()));
  expect(await app.host.ended).toBe(0);
});
