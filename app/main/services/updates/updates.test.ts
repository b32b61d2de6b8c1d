/*
 * Runs the update flow of a test host against a local server, which serves a signed feed and a
 * package from a temporary folder. `installation` builds that world; the tests then drive it
 * through the service or the menu and read the dialogs, menu labels, log, downloads folder and
 * recorded installations. Much of the work goes on in the background, so outcomes that may come
 * late are polled with `until`. The last test needs no host and calls the version comparison and
 * the feed address check directly.
 */
import { createHash, generateKeyPairSync } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLocalServer } from '../../../../local-server';
import { updatePrivateKey } from '../../../../scripts/build/updateKeys';
import { usableItems } from '../../../runtime/common/menus';
import { IpcProgressEvent } from '../../../shared/channels';
import { createDeferred } from '../../../shared/createDeferred';
import { LANGUAGES } from '../../../shared/records';
import { TYPES } from '../../shell/container';
import { type HostOptions, sentTo, settle, TestHost, temporaryFolder } from '../../testing/startHost';
import { feedFolder } from './feedFolder.mjs';
import { isHigher, signRelease } from './release';

/**
 * The seven letters repeat over 300,000 bytes, so byte 7 is the `p` of the second `package`, and
 * setting it to 0 changes the digest but not the size.
 */
const BYTES = Buffer.alloc(300_000, 'package');
const OWN_KEY = updatePrivateKey('local', {}) ?? '';
/**
 * A fresh key for each run, of which only the private half is kept, so a feed signed with it is
 * well formed but comes from a signer the host doesn't know.
 */
const FOREIGN_KEY = generateKeyPairSync('ed25519')
  .privateKey.export({ format: 'der', type: 'pkcs8' })
  .toString('base64');
/**
 * Gives an assertion that reads the value again and again until it holds or time runs out. It must
 * be awaited, or the test goes on without it.
 */
const until = <Value>(read: () => Value) => expect.poll(read);

// Also covers a test that fails before it restores the clock itself; otherwise the next one would
// start with timeouts that never fire.
afterEach(() => void vi.useRealTimers());

/** Version 1.11.0 installed, and a server whose feed announces 1.11.1. */
async function installation(options: HostOptions = {}) {
  const updatesFolder = temporaryFolder();
  const server = await startLocalServer({ updatesFolder });
  onTestFinished(() => server.close());
  const serve = (name: string, content: string | Buffer) => writeFileSync(join(updatesFolder, name), content);
  const sha512 = createHash('sha512').update(BYTES).digest('base64');
  // Size and digest are those of `BYTES`, whatever `a.deb` holds at the time. A test that serves
  // another package therefore has a validly signed feed that doesn't match its file.
  const feed = (version: string, key = OWN_KEY) =>
    signRelease({ version, file: 'a.deb', size: BYTES.length, sha512 }, key);
  const publish = (version = '1.11.1') => {
    serve('a.deb', BYTES);
    serve('latest.json', JSON.stringify(feed(version)));
  };
  // The feed is in place before the host starts. Calling `publish` again overwrites both files,
  // which is how a test mends what it has spoiled.
  publish();

  // The options are spread last and replace whole entries: `record: {}` drops `packaged` instead
  // of adding to it, and other `settings` drop the language.
  const host = new TestHost({ record: { packaged: true }, settings: { APP_LANGUAGE: LANGUAGES[1] }, ...options });
  const { app, desktop, dialogs } = host.runtime;
  // The address is known only once the server runs, and the file has to lie beside the application
  // folder before `start`.
  writeFileSync(join(app.folder('app'), '../app-update.yml'), `url: ${server.address}/updates\n`);
  await host.start();
  const { main } = host;
  // Finds the entries by their English labels, so it yields nothing useful in a test that sets the
  // other language.
  const items = () => [...usableItems(main.menu).values()].filter(({ label }) => /update/i.test(label ?? ''));
  const downloads = join(host.userData, 'updates');
  return {
    ...{ host, main, app, desktop, dialogs, server, serve, feed, publish, downloads },
    updates: host.container.get(TYPES.UpdateService),
    offered: () => items().map(({ label }) => label),
    chooseOffered: () => items()[0]?.click?.(),
    // A downloads folder that was never made counts the same as an empty one.
    kept: () => (existsSync(downloads) ? readdirSync(downloads) : []),
  };
}

type Installation = Awaited<ReturnType<typeof installation>>;

test('who declines both boxes finds each next step in the menu, and nothing happens unasked', async () => {
  const { updates, offered, chooseOffered, dialogs, desktop, app, main, kept } = await installation({
    args: ['nerlo-cordo://link?url=x', '--other'],
  });
  expect(offered()).toEqual([]);

  // The argument `true` stands for a check that nobody asked for by hand, and the boxes that
  // follow carry `isUnasked`.
  await updates.manualCheckUpdate(true);
  expect([offered(), kept()]).toEqual([['Download update'], []]);
  chooseOffered();
  // Read without polling, since the click must withdraw the entry at once; otherwise a second
  // click could start the same download again.
  expect(offered()).toEqual([]);
  await until(offered).toEqual(['Update']);
  expect(sentTo(main, IpcProgressEvent.applicationProgress)).toContainEqual([100]);
  expect(dialogs.messages).toMatchObject([
    { title: 'Update', detail: 'New version available 1.11.1.', buttons: ['Download', 'Cancel'], isUnasked: true },
    { detail: 'The update is loaded. Reload now?', buttons: ['Reload', 'Later'], isUnasked: true },
  ]);
  for (const { parent } of dialogs.messages) expect(parent, 'whose icon and theme the box takes').toBe(main);
  expect(app.hasQuit).toBe(false);

  chooseOffered();
  await until(() => desktop.installations).toMatchObject([{ thenRun: [app.launcher, '--other'] }]);
  expect(readFileSync(desktop.installations[0]?.packageFile ?? '').equals(BYTES)).toBe(true);
});

test('a run from log-in checks once, after 30 s, shows no box, and its quit installs nothing', async () => {
  // The clock is faked before the host starts, so that its start-up timer lands on it. Only
  // timeouts are faked, which leaves promises, files and the network running as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { host, updates, offered, dialogs, app, desktop } = await installation({ args: ['--hidden'] });
  const checks = () => host.log().match(/manualCheckUpdate/g)?.length ?? 0;
  // After 29,999 ms there is no check yet; the one millisecond that follows makes it 30,000 and
  // sets it off.
  vi.advanceTimersByTime(29_999);
  expect(checks()).toBe(0);
  vi.advanceTimersByTime(1);
  vi.useRealTimers();
  await until(offered).toEqual(['Download update']);
  expect([checks(), dialogs.messages]).toEqual([1, []]);

  // The package is downloaded here, so the empty list after quitting shows that the quit itself
  // holds back, not that there was nothing to install.
  await updates.manualDownloadUpdate();
  await app.quit();
  expect(desktop.installations).toEqual([]);
});

// The first version equals the installed 1.11.0. The second is lower because 9 is less than 11,
// although it would sort higher as text.
test.each(['1.11.0', '1.9.30'])('%s is no update, which only a check by hand says', async (version) => {
  const { updates, offered, dialogs, publish } = await installation();
  publish(version);
  await updates.manualCheckUpdate(true);
  await until(offered).toEqual(['Check for updates']);
  expect(dialogs.messages).toEqual([]);

  // The box stays open until `closed` resolves, which lets the test see that the menu offers no
  // update entry meanwhile and gets it back afterwards.
  const closed = createDeferred<number>();
  dialogs.script.message = () => closed;
  await updates.manualCheckUpdate(false);
  expect(dialogs.messages).toMatchObject([{ detail: 'You are using the latest version of the program.' }]);
  expect(offered()).toEqual([]);
  closed.resolve(0);
  await until(offered).toEqual(['Check for updates']);
});

// Each row has a name, a piece of the reason expected in both the log and the box, and a function
// that spoils one thing once the good release is published. The piece also goes into a regular
// expression, so special characters in it would need escaping.
test.each<[string, string, (world: Installation) => void]>([
  ['a feed that is HTML', 'is not valid', ({ serve }) => serve('latest.json', '<html>')],
  ['an endless feed', 'larger', ({ serve }) => serve('latest.json', ' '.repeat(70_000))],
  [
    "a stranger's feed",
    'signature',
    ({ serve, feed }) => serve('latest.json', JSON.stringify(feed('2.0.0', FOREIGN_KEY))),
  ],
  [
    'an old release under a new number',
    'signature',
    ({ serve, feed }) => serve('latest.json', JSON.stringify({ ...feed('1.0.0'), version: '2.0.0' })),
  ],
  ['a changed byte', 'not the file', ({ serve }) => serve('a.deb', Buffer.from(BYTES).fill(0, 7, 8))],
  ['a short file', 'not the file', ({ serve }) => serve('a.deb', BYTES.subarray(1))],
  ['a long file', 'larger', ({ serve }) => serve('a.deb', Buffer.concat([BYTES, BYTES]))],
  [
    'a file that changes on the disk',
    'not the file',
    ({ dialogs, downloads }) => {
      // The box that offers `Reload` appears when the download is complete, so the file is swapped
      // between the download and the installation. A check made only while downloading would miss
      // it.
      dialogs.script.message = ({ buttons }) => {
        if (buttons[0] === 'Reload') writeFileSync(join(downloads, 'a.deb'), 'other');
        return 0;
      };
    },
  ],
])('%s installs nothing and leaves nothing, and the next try works', async (_what, reason, spoil) => {
  const world = await installation();
  const { host, updates, offered, chooseOffered, dialogs, desktop, main, kept, publish } = world;
  // Answer 0 presses the first button, `Download` and then `Reload`, so one check runs through to
  // the installation. It is set before `spoil`, because the last row puts its own answer in its
  // place.
  dialogs.script.message = () => 0;
  spoil(world);

  await updates.manualCheckUpdate(false);
  await until(offered).toEqual(['Check for updates']);
  expect(host.log()).toMatch(new RegExp(`The update failed: .*${reason}`));
  const failure = { message: 'The update has failed', detail: expect.stringContaining(reason) };
  expect(dialogs.messages.at(-1)).toMatchObject(failure);
  expect([desktop.installations, kept()]).toEqual([[], []]);
  expect(sentTo(main, IpcProgressEvent.applicationProgress).at(-1)).toEqual([-1]);
  main.close();
  expect(main.state.isClosed, 'closing still only hides').toBe(false);

  // Both files are good again, and the new answer removes the swap of the last row, so the retry
  // starts from the menu with nothing left spoiled.
  publish();
  dialogs.script.message = () => 0;
  chooseOffered();
  await until(() => desktop.installations).toHaveLength(1);
});

test('an update that the system has refused is told of once by the version that comes back', async () => {
  const { host, downloads } = await installation();
  mkdirSync(downloads, { recursive: true });
  writeFileSync(join(downloads, 'a.deb.refused'), 'dpkg: the lock is held');
  // The first restart has to show the reason found in the file, the second nothing. `splice(0)`
  // empties the record as it reads it, so a box can't be counted in both rounds.
  for (const messages of [[{ message: 'The update has failed', detail: 'dpkg: the lock is held' }], []]) {
    const next = await host.restart();
    next.main.contents.emit('loaded');
    await settle();
    expect(next.runtime.dialogs.messages.splice(0)).toMatchObject(messages);
  }
  expect(host.log()).toContain('The update failed: dpkg: the lock is held');
});

test("a check by hand says in the user's language that the server does not answer, or what it answers", async () => {
  const { updates, dialogs, server, serve } = await installation({ settings: { APP_LANGUAGE: LANGUAGES[0] } });
  serve('latest.json', '<html>');
  await updates.manualCheckUpdate(false);
  // The first check gets an answer that is no feed, the second no answer at all. The title is the
  // same, but the details say that the server sent no usable update and that it is unavailable.
  await server.stop();
  await updates.manualCheckUpdate(false);
  const message = 'Обновить не удалось';
  await until(() => dialogs.messages).toMatchObject([
    { message, detail: expect.stringContaining('не прислал пригодного обновления') },
    { message, detail: expect.stringContaining('Сервер обновлений недоступен') },
  ]);
});

test('a checkout never asks for updates', async () => {
  const { updates, offered, dialogs } = await installation({ record: {} });
  await updates.manualCheckUpdate(false);
  expect([offered(), dialogs.messages]).toEqual([[], []]);
});

test('versions are compared as numbers, and plain http is for the loopback address only', () => {
  // The third parts decide the first pair, 10 against 9. In the second pair 9 against 11 decides,
  // and the 99 no longer counts.
  expect([isHigher('1.11.10', '1.11.9'), isHigher('1.9.99', '1.11.0')]).toEqual([true, false]);
  // Without the closing slash, a relative name such as `latest.json` would resolve beside `a`
  // instead of inside it.
  expect(feedFolder('https://updates.test/a').href).toBe('https://updates.test/a/');
  // The second address only begins like the loopback one, so the host name has to be compared
  // whole.
  for (const address of ['http://updates.test', 'http://127.0.0.1.test', 'file:///tmp']) {
    expect(() => feedFolder(address)).toThrow('needs https');
  }
});
