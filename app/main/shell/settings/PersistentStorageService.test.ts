/*
 * Exercises the settings through a started test host: mostly as a page would, over its channels,
 * and at times through the service itself. One group covers values, with their checks, copies and
 * defaults; another covers what happens to the file when it is damaged, old, newer or out of
 * reach. Restarts show what was really written, and the last test contrasts this with temporary
 * values.
 */
import * as fs from 'node:fs';
import { describe, expect, test, vi } from 'vitest';
import { BadgePosition } from '../../../shared/records';
import { settle, startHost, TestHost } from '../../testing/startHost';
import { TYPES } from '../container';

// Spying keeps the real behaviour of `node:fs` but lets single functions be replaced. The actual
// module is loaded beside it, so a replacement can call the real function without calling itself.
vi.mock('node:fs', { spy: true });
const realFs = await vi.importActual<typeof fs>('node:fs');

const get = (host: TestHost, key: string) => host.page.sendSync('persistent-storage-get-value', key);
const set = (host: TestHost, key: string, value: unknown) => host.page.send('persistent-storage-set-value', key, value);
const systemError = (code: string) => Object.assign(new Error(code), { code });
/**
 * Already carries the newest migration's version, so a start with it has no reason to write the
 * file.
 */
const good = { APP_THEME: 'dark', migratedTo: '1.0.1' };

describe('values', () => {
  test('outlast a restart, while defaults stay what they are', async () => {
    const first = await startHost();
    const defaultServer = get(first, 'APP_SERVER_ADDRESS');
    set(first, 'APP_SERVER_ADDRESS', 'https://own.example');
    const host = await first.restart();
    expect(get(host, 'APP_SERVER_ADDRESS')).toBe('https://own.example');
    expect(host.container.get(TYPES.PersistentStorage).getDefault('APP_SERVER_ADDRESS')).toBe(defaultServer);
  });

  test('name a server in one way, whoever has written its address', async () => {
    const host = await startHost({
      settings: { APP_SERVER_ADDRESS: 'https://Own.example/', APP_DEFAULT_SERVER_ADDRESS: 'our server' },
    });
    // The stored address is brought into one form when the file is read: lower-case host, no
    // trailing slash. Text that is not a web address, such as `our server`, stays as it is.
    expect(get(host, 'APP_SERVER_ADDRESS')).toBe('https://own.example');
    expect(get(host, 'APP_DEFAULT_SERVER_ADDRESS')).toBe('our server');
    host.page.send('change-server-message', 'https://Other.example/im/');
    expect(get(host, 'APP_SERVER_ADDRESS')).toBe('https://other.example/im');
    expect(host.main.contents.sent.at(-1)).toMatchObject({ args: ['https://other.example/im'] });
  });

  // Besides unfit values, the rows try names that are no settings. `migratedTo` stands in the file
  // but has no schema, so a page cannot change it. `__proto__` becomes an ordinary own key on its
  // way through `set` and is then refused like any unknown name.
  test.each<[string, unknown]>([
    ['APP_THEME', 'pink'],
    ['APP_WIDTH', '800'],
    ['APP_TRAY_BADGE_STYLE', { badgeSize: 1.5, position: 'center' }],
    ['APP_LANGUAGE', { code: 'de', name: 'Russian', nativeName: 'Русский', rtl: false }],
    ['migratedTo', '0.0.0'],
    ['__proto__', { APP_THEME: 'pink' }],
  ])('refuses %s = %j and keeps what it had', async (key, value) => {
    const host = await startHost();
    const before = [get(host, key), host.savedSettings()];
    set(host, key, value);
    await settle();
    expect([get(host, key), host.savedSettings()]).toEqual(before);
    expect(host.log()).toContain('[error] Failed to handle "persistent-storage-set-value"');
  });

  test('of names that are no setting are nothing', async () => {
    const host = await startHost({ settings: good });
    // `constructor` is inherited by every plain object, so this fails if names are looked up
    // without asking for own keys.
    expect(['constructor', 'migratedTo', 'other'].map((name) => get(host, name))).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
  });

  test('are handed out as copies, written all or not at all, and reset one by one', async () => {
    const settings = (await startHost()).container.get(TYPES.PersistentStorage);
    // Changes only the copy that was handed out; the stored or default size must not become 0.1.
    settings.get('APP_TRAY_BADGE_STYLE').badgeSize = 0.1;
    const style = { badgeSize: 0, position: BadgePosition.Center };
    settings.setMultiple({ APP_TRAY_BADGE_STYLE: style, APP_TASKBAR_BADGE_STYLE: style, APP_HEIGHT: 5 });
    // Has two uses: the taskbar style saved above must keep its size of 0, and the next call now
    // holds a size that is refused.
    style.badgeSize = 9;
    // `APP_WIDTH` is valid and comes first, yet it must stay 1024, because all values are checked
    // before one is written.
    expect(() => settings.setMultiple({ APP_WIDTH: 5, APP_TRAY_BADGE_STYLE: style })).toThrow();
    settings.reset(['APP_TRAY_BADGE_STYLE']);
    settings.remove('APP_HEIGHT');
    expect(
      settings.getMultiple(['APP_TRAY_BADGE_STYLE', 'APP_TASKBAR_BADGE_STYLE', 'APP_WIDTH', 'APP_HEIGHT']),
    ).toEqual({
      APP_TRAY_BADGE_STYLE: { badgeSize: 0.8, position: 'right-bottom' },
      APP_TASKBAR_BADGE_STYLE: { badgeSize: 0, position: 'center' },
      APP_WIDTH: 1024,
      APP_HEIGHT: 768,
    });
  });
});

describe('the file', () => {
  // The last row is sound JSON with one wrong width. Its valid theme is lost as well, since the
  // content is accepted or dropped as a whole.
  test.each(['', '{"APP_THEME":"da', '[]', 'null', '{"APP_THEME":"dark","APP_WIDTH":"wide"}'])(
    'is replaced whole when it holds %j',
    async (settings) => {
      const host = await startHost({ settings });
      expect(get(host, 'APP_THEME')).toBe('classic');
      expect(host.savedSettings()).not.toHaveProperty('APP_THEME');
      expect(host.log()).toContain('is not valid and is replaced by the defaults');
    },
  );

  test('of an old version is migrated once', async () => {
    const first = await startHost({ settings: { APP_POSITION_X: null } });
    expect(get(first, 'APP_POSITION_X')).toBe(0);
    expect(first.log()).toContain('[info] [PersistentStorageService] migrate from 0.0.0 -> 1.0.1');
    // The file now records 1.0.1, so the migration does not run again and this `null` survives the
    // restart.
    set(first, 'APP_POSITION_X', null);
    expect(get(await first.restart(), 'APP_POSITION_X')).toBeNull();
  });

  test('of a later version keeps what this one does not know', async () => {
    // Version parts are compared as numbers: for 1.0.1 against 1.12.0 the first difference is 0 -
    // 12, so the migration is not newer and is skipped.
    const later = { migratedTo: '1.12.0', APP_NEW_THING: [1] };
    const host = await startHost({ settings: later });
    set(host, 'APP_THEME', 'light');
    expect(host.savedSettings()).toMatchObject({ ...later, APP_THEME: 'light' });
  });

  test.each<[string, (host: TestHost) => unknown, string]>([
    ['is write-protected', (host) => fs.chmodSync(host.settingsFile, 0o444), 'write-protected'],
    [
      'lies on a full disk',
      () =>
        vi.mocked(fs.writeFileSync).mockImplementation((file) => {
          // Leaves a truncated file behind before failing, as a full disk can. The test then shows
          // that the settings file itself was not the one being written.
          realFs.writeFileSync(file, '{"APP');
          throw systemError('ENOSPC');
        }),
      'ENOSPC',
    ],
    [
      'cannot be read just now',
      (host) =>
        vi.mocked(fs.readFileSync).mockImplementation((file, options) => {
          // Only the settings file fails to be read; other reads of the host go through. Any code
          // except `ENOENT` counts as unreadable, and then the run does not save over the file.
          if (file === host.settingsFile) throw systemError('EIO');
          return realFs.readFileSync(file, options);
        }),
      'cannot be read',
    ],
  ])('stays as it is when it %s, and changes hold for the run', async (_name, spoil, line) => {
    // The host is built but not started, so the file can be spoiled before the settings are first
    // read.
    const host = new TestHost({ settings: good });
    spoil(host);
    await host.start();
    set(host, 'APP_THEME', 'light');
    // The real functions are put back before the checks below look at the file.
    vi.mocked(fs.readFileSync).mockImplementation(realFs.readFileSync);
    vi.mocked(fs.writeFileSync).mockImplementation(realFs.writeFileSync);

    expect(get(host, 'APP_THEME')).toBe('light');
    expect(host.savedSettings()).toEqual(good);
    // The exact listing also proves that no half-written helper file was left in the folder.
    expect(fs.readdirSync(host.userData).sort()).toEqual(['config.json', 'logs']);
    expect(host.log()).toMatch(new RegExp(`\\[error\\] The settings .*${line}`));
  });
});

test('temporary values are there for later pages of the run, and gone after it', async () => {
  const host = await startHost();
  expect(host.page.sendSync('temporary-storage-set-value', 'a', { n: 1 })).toEqual({ n: 1 });
  host.page.sendSync('temporary-storage-set-value', 'b', 2);
  expect(host.page.sendSync('temporary-storage-remove-value', 'b')).toBe(true);
  expect(['a', 'b'].map((key) => host.page.sendSync('temporary-storage-get-value', key))).toEqual([
    { n: 1 },
    undefined,
  ]);
  expect((await host.restart()).page.sendSync('temporary-storage-get-value', 'a')).toBeUndefined();
});
