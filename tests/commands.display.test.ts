/*
 * Tries the project's commands and the finished package as a person would use them, with real
 * processes, a local server and a virtual display. The first tests run npm scripts on a machine
 * made to look bare and check what they print, how they exit and that no process stays behind. The
 * later ones build a package, install it for each test and go through links, the tray and an
 * update. All share one temporary folder, one port and one set of settings, so what one command
 * has built serves the next, and processes are found by that folder's name.
 */
import { execFile, spawn } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { promisify } from 'node:util';
import { chromium } from 'playwright';
import { PNG } from 'pngjs';
import { afterAll, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { Typed } from '../app/runtime/chromium/desktop/Bus';
import { TRAY_WATCHER } from '../app/runtime/chromium/desktop/BusTray';
import { TRAY_MENU_INTERFACE, TRAY_MENU_PATH } from '../app/runtime/chromium/desktop/TrayMenu';
import { findChromium } from '../app/runtime/chromium/engine/findChromium.mjs';
import { processesNaming } from '../app/runtime/testing/processes';
import { type MenuLayout, offer, startBus } from '../app/runtime/testing/sessionBus';
import { type UserAtDisplay, userAtDisplay } from '../app/runtime/testing/userAtDisplay';
import { startVirtualDisplay, type VirtualDisplay } from '../app/runtime/testing/virtualDisplay';
import { IpcApplicationStateEvent, IpcDeeplinkEvent } from '../app/shared/channels/names';
import type { HostBridge } from '../app/shared/HostBridge';
import { type LocalServer, startLocalServer } from '../local-server';
import { updatePrivateKey } from '../scripts/build/updateKeys';
import { wrapPackage } from '../scripts/package/wrapPackage';
import { outFolder, projectFolder } from '../scripts/paths';
import { InstalledApp } from './support/InstalledApp';

declare const hostBridge: HostBridge;
/**
 * Exists only inside the page, where the test of the links puts it on window. This line merely
 * gives it a type.
 */
declare const heard: Promise<unknown>;

/** The first start has to build: a minute's work for the processor, and nine minutes on a machine with load 70. */
const BUILD_LIMIT_MS = 600_000;
vi.setConfig({ testTimeout: BUILD_LIMIT_MS });
const SHOWN = 'Ctrl+C here quits';
const [OLDER, NEWER] = ['1.11.701', '1.11.702'];

/**
 * The random end of the name makes a search for processes by this folder find those of this run
 * alone.
 */
const folder = mkdtempSync(join(tmpdir(), 'nerlo-commands-'));
const browser = join(folder, 'browser');
const hosts = () => processesNaming(join(folder, 'out/app/main.js'));
const nothingIsLeft = () => expect.poll(() => processesNaming(folder)).toEqual([]);
/** Below those that the system gives away, or another program could get it between two commands. */
const port = randomInt(20_000, 32_000);

/**
 * Takes the port and hangs up on whoever connects, so a command that asks there gets no answer it
 * could take for its own server's.
 */
async function occupyPort() {
  const server = createServer((socket) => socket.destroy());
  await once(server.listen(port, '127.0.0.1'), 'listening');
  return server;
}

/** All commands get the same, so what the first start has built serves the others. */
const settings = {
  DBUS_SESSION_BUS_ADDRESS: `unix:path=${join(folder, 'no-bus')}`,
  NERLO_APP_DATA: join(folder, 'data'),
  NERLO_CHROMIUM: browser,
  NERLO_OUT: join(folder, 'out'),
  NERLO_PORT: String(port),
  NERLO_VERSION: OLDER,
};

/** A command as a person types it, on a machine without a display, a session bus or a credential store. */
function npm(command: string) {
  // Taken out by name, so the child does not inherit the display of the machine that runs the
  // tests.
  const { DISPLAY, WAYLAND_DISPLAY, ...inherited } = process.env;
  const env = { ...inherited, ...settings };
  const child = spawn('npm', ['run', '--silent', command], { cwd: projectFolder, env });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream.on('data', (text) => {
      output += text;
    });
  }
  // "close" comes only when every process that shares the output has gone.
  const ended = once(child, 'close').then(([code]) => ({ code, lastLine: output.trim().split('\n').at(-1) }));
  onTestFinished(() => void child.kill());
  // Searches all output so far, so a text printed before the call is found as well.
  const says = (text: string) => expect.poll(() => output, { timeout: BUILD_LIMIT_MS }).toContain(text);
  return { child, ended, says };
}

beforeAll(() => {
  // A wrapper around the real browser, which the commands get through NERLO_CHROMIUM. Port 0 lets
  // the engine choose a free debugging port, which it writes to the file DevToolsActivePort; the
  // reset test reads it there. With exec the browser takes the shell's place, so no extra process
  // stands between it and its parent.
  writeFileSync(browser, `#!/bin/sh\nexec "${findChromium()}" --remote-debugging-port=0 "$@"`, { mode: 0o755 });
});
// Removal is tried again when the folder is busy or something has just been written into it.
afterAll(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));

test('npm start builds, names an account and a picture, turns a second start away, and ends with npm', async () => {
  const first = npm('start');
  await first.says('password');
  await first.says('A picture of the window is in');
  const { data } = PNG.sync.read(readFileSync(join(folder, 'out/window.png')));
  // The data holds the bytes of all colour channels. An evenly filled picture has at most four
  // different values, so more than 50 means that something was drawn.
  expect(new Set(data).size, 'shades in the picture').toBeGreaterThan(50);

  expect(await npm('start').ended).toEqual({ code: 0, lastLine: expect.stringContaining('is running already, and') });

  // SIGKILL cannot be caught, so npm has no chance to pass anything on. The processes below it
  // have to notice by themselves that it is gone.
  first.child.kill('SIGKILL');
  await first.ended;
  await nothingIsLeft();
});

test('the host that follows a reset stays with its command, which says so when that host is killed', async () => {
  const command = npm('start');
  await command.says(SHOWN);
  const [before] = hosts();
  // The first line of the file is the port.
  const [debuggingPort] = readFileSync(join(folder, 'data/Nerlo-Cordo/engine/DevToolsActivePort'), 'utf8').split('\n');
  const [context] = (
    await chromium.connectOverCDP(`http://127.0.0.1:${debuggingPort}`, { noDefaults: true })
  ).contexts();
  // Without a listener the driver dismisses the page's dialogs by itself. An empty one leaves them
  // alone.
  context?.on('dialog', () => {});
  await context
    ?.pages()
    .find((page) => page.url().includes('index.html'))
    ?.evaluate(
      (channel) => hostBridge.ipc.send(channel),
      IpcApplicationStateEvent.resetApplicationDataToDefaultAndRelaunch,
    );

  // A process that the old host is about to start bears its name for a moment, too.
  await expect.poll(hosts).not.toContain(before);
  await expect.poll(hosts).toHaveLength(1);
  // This is the host that came after the reset. The command was started before it, so its last
  // line and exit code show that it followed the change.
  process.kill(Number(hosts()[0]), 'SIGKILL');

  expect(await command.ended).toEqual({ code: 1, lastLine: 'The messenger was ended by the signal SIGKILL.' });
  await nothingIsLeft();
});

test.each(['start', 'server'])('npm run %s says so when another program has the port', async (command) => {
  const other = await occupyPort();
  onTestFinished(() => void other.close());

  expect(await npm(command).ended).toEqual({ code: 1, lastLine: expect.stringMatching(/^Another program listens/) });
});

test('npm run server answers until npm is ended', async () => {
  const command = npm('server');
  await command.says('Ctrl+C ends the server');
  expect((await fetch(`http://127.0.0.1:${port}/api/v2/test`)).status).toBe(200);

  // Sends SIGTERM to npm. The wait after it ends only when the server, which shares npm's output,
  // has gone too.
  command.child.kill();
  await command.ended;
});

/** Longer than the wait for a run's silent update check. */
const PATIENT = { timeout: 90_000 };

const updatesFolder = join(folder, 'feed');
let server: LocalServer;
let display: VirtualDisplay;
let user: UserAtDisplay;
let older: string;
let newer: Promise<string>;

const run = promisify(execFile);

async function makePackage(): Promise<string> {
  await run('npm', ['run', 'package'], { cwd: projectFolder, env: { ...process.env, ...settings } });
  const packages = join(settings.NERLO_OUT, 'packages');
  // latest.json names the package just made, so its file name need not be put together here.
  return join(packages, JSON.parse(readFileSync(join(packages, 'latest.json'), 'utf8')).file);
}

/**
 * The same program under another number: a second build would cost a minute and show nothing more. No library in it may
 * have either number.
 */
async function renumber(file: string, from: string, to: string): Promise<string> {
  const root = join(folder, to, 'root');
  // dpkg-deb creates the target folder itself, but not the folders above it.
  mkdirSync(join(root, '..'), { recursive: true });
  await run('dpkg-deb', ['--raw-extract', file, root]);
  for (const path of readdirSync(root, { recursive: true, encoding: 'utf8' })) {
    // Takes the package's control file and the .js and .json files under app, but not the
    // libraries in app/node_modules. So opt/x/app/main.js is looked at and
    // opt/x/app/node_modules/y/index.js is not.
    if (!/^DEBIAN\/control$|\/app\/(?!node_modules).*\.js(on)?$/.test(path)) continue;
    const text = readFileSync(join(root, path), 'utf8');
    if (text.includes(from)) writeFileSync(join(root, path), text.replaceAll(from, to));
  }
  // The architecture stands between the last underscore and the ending: a name that ends in
  // 1.11.701_amd64.deb gives amd64. The dots of the version keep an earlier underscore from
  // matching.
  const [, architecture = ''] = /_(\w+)\.deb$/.exec(file) ?? [];
  const label = { version: to, architecture, privateKey: updatePrivateKey('local', process.env) };
  return wrapPackage(root, label, join(folder, to, 'packages'));
}

function install(): InstalledApp {
  const app = new InstalledApp(older, display.name);
  onTestFinished(async ({ task }) => {
    // Evidence is saved before the app is disposed of, while there is still something to save.
    if (task.result?.state === 'fail') await app.saveEvidence(join(outFolder, 'failures', `package-${task.id}`));
    await app.dispose();
  });
  return app;
}

/** Answers the host's next message box that holds the text. */
async function answer(app: InstalledApp, text: string, button: string): Promise<void> {
  // Looks through the open message boxes once. A box can close while it is being asked, and that
  // counts as not holding the text.
  const findBox = async () => {
    for (const page of app.pages().filter((each) => each.url().includes('dialog.html'))) {
      if (
        await page
          .getByText(text)
          .isVisible()
          .catch(() => false)
      )
        return page;
    }
    return undefined;
  };
  // Waits for the box first and looks it up again afterwards, since the poll only checks and does
  // not hand the page back.
  await expect.poll(findBox, { ...PATIENT, message: text }).toBeDefined();
  // The box closes under the click, which the driver takes for a failure.
  await (await findBox())
    ?.getByRole('button', { name: button })
    .click()
    .catch(() => {});
}

describe('the package', () => {
  beforeAll(async () => {
    server = await startLocalServer({ port, updatesFolder });
    display = await startVirtualDisplay();
    user = await userAtDisplay(display.name);
    older = await makePackage();
    // Only the last test needs it.
    newer = renumber(older, OLDER, NEWER);
  }, BUILD_LIMIT_MS);
  beforeEach(startBus);
  afterAll(async () => {
    user.leave();
    // The renumbering is awaited even if no test has used it. Otherwise it could still be writing
    // while the folder is removed.
    await Promise.all([server.close(), display.stop(), newer]);
  });

  test('the system hands a link to the installed program, running or not', async () => {
    const app = install();
    // No program runs yet, so this link has to start it. The second one further down meets it
    // running.
    app.run(`xdg-open 'nerlo-cordo://link?url=${server.address}/a?b=1#join/${server.links.plain}'`);
    await app.inRun(1);
    await app.page.getByPlaceholder('Display name').waitFor();
    expect(readFileSync(join(app.root, 'usr/share/doc/nerlo-cordo/copyright'), 'utf8')).toMatch(/\nreact-dom \d/);

    await app.page.evaluate((channel) => {
      // In the place of the page's own listener, which would go to that server.
      hostBridge.ipc.removeAllListeners(channel);
      // The promise is put on window and not returned, because evaluate would wait for a returned
      // one, and the link that settles it is sent only afterwards.
      const heard = new Promise((resolve) => hostBridge.ipc.on(channel, (_event, link) => resolve(link)));
      Object.assign(window, { heard });
    }, IpcDeeplinkEvent.joinByLink);
    app.run("xdg-open 'nerlo-cordo://link?url=https://chat.test:8443/a?b=1#join/abc-9'");

    expect(await app.page.evaluate(() => heard)).toEqual({ server: 'https://chat.test:8443', token: 'abc' });
  });

  test('the log-in entry of a first start shows no window, and "Show" in the tray brings it as it was left', async () => {
    const app = install();
    const [anna] = server.accounts;
    server.knobs.openSuiteTo(anna.id);
    app.run('nerlo-cordo');
    // This first run has to end before the test goes on: it leaves the autostart entry that is
    // read next.
    await (await (await app.inRun(1)).signIn(anna)).end('SIGTERM');
    const entry = readFileSync(join(app.appDataFolder, 'autostart/Nerlo-Cordo.desktop'), 'utf8');
    expect(entry).toContain(`\nTryExec=${app.root}/opt/nerlo-cordo/nerlo-cordo\n`);

    const register = vi.fn((_name: string): Typed => ['']);
    // Plays the desktop's tray on the session bus. It has to be there before the program starts,
    // which then registers with it.
    const panel = await offer(TRAY_WATCHER, { RegisterStatusNotifierItem: register });
    // Runs the command exactly as the entry has it, as a desktop would at log-in.
    app.run(/^Exec=(.*)/m.exec(entry)?.[1] ?? '');
    await expect.poll(() => register.mock.calls, PATIENT).toHaveLength(1);
    const menu = {
      destination: register.mock.lastCall?.[0] ?? '',
      path: TRAY_MENU_PATH,
      interface: TRAY_MENU_INTERFACE,
    };
    // Asks for the whole menu: from the root, 0, to any depth, -1, with all properties. The reply
    // is a revision and the layout, and a layout is an id, properties and children, so [1], [2]
    // and [0] lead to the first entry.
    const firstItem = async () =>
      ((await panel.call(menu, 'GetLayout', ['iias', 0, -1, []]))[1] as MenuLayout)[2][0]?.value;
    await expect.poll(async () => (await firstItem())?.[1].label?.value).toBe('Show');
    // The page must be ready before the windows are listed, or an empty list could simply mean
    // that the program was still starting.
    await (await app.inRun(2)).button('Ombra').waitFor();
    expect(await user.windowTitles()).toEqual([]);

    // One click, given as the entry's id, the kind of event, a value that goes with it and a time.
    await panel.call(menu, 'EventGroup', [
      'a(isvu)',
      [[(await firstItem())?.[0], 'clicked', panel.variant('i', 0), 0]],
    ]);
    const isMaximised = async () => (await user.does('getactivewindow getwindowgeometry')).stdout.includes('1440x900');
    await expect.poll(isMaximised, { message: 'as at its first start' }).toBe(true);
  });

  test('an update with one changed byte is refused; the true one is installed, and Anna stays signed in', async () => {
    // Waits for the renumbered package, which has been in the making since the beginning.
    const file = await newer;
    cpSync(join(file, '..'), updatesFolder, { recursive: true });
    const served = join(updatesFolder, basename(file));
    const bytes = readFileSync(file);
    // Flips the lowest bit of one byte, so 65 would become 64. The file keeps its length, and only
    // a look at its contents can tell it from the true one.
    bytes.writeUInt8(bytes.readUInt8(1000) ^ 1, 1000);
    writeFileSync(served, bytes);
    // Installs the older version, after the feed is in place, so that the update check of the
    // first run already finds the newer one.
    const app = install();
    app.run('nerlo-cordo');
    await (await app.inRun(1)).signIn(server.accounts[0]);

    await answer(app, 'New version available 1.11.702.', 'Download');
    await answer(app, 'is not the file that the feed describes', 'Ok');
    expect(app.hasDownload).toBe(false);

    // Puts the true file in the place of the changed one. The feed stays as it was, for it
    // described this file from the start.
    cpSync(file, served);
    await app.chooseInMenu('File', 'Check for updates');
    await answer(app, 'New version available 1.11.702.', 'Download');
    await answer(app, 'The update is loaded. Reload now?', 'Reload');

    await app.inRun(2);
    await app.page.getByRole('navigation').first().waitFor();
    // Only the part of the log after the last start counts. The log-in of the first run would
    // otherwise satisfy this without showing that the session outlived the update.
    await expect.poll(() => app.log().split('Application started').at(-1)).toContain('setIsUserLoggedIn arg0: true');
    await expect.poll(() => app.pages()).toHaveLength(1);
    await app.chooseInMenu('File', 'About');
    await (await app.window('about.html')).getByText(/^1\.11\.702 from/).waitFor();
  }, 300_000);
});
