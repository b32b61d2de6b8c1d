/*
 * Checks the log from both ends: what services, pages and decorated methods leave in the file of a
 * started host, and how the file itself behaves when it is full or can't be written. The host
 * tests compare only the lines added by their own action, under a frozen clock, so that whole
 * lines can be matched exactly.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { startHost, temporaryFolder } from '../../testing/startHost';
import { TYPES } from '../container';
import { LogFile } from './LogFile';
import { loggable } from './loggable';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function linesOf(write: (host: Awaited<ReturnType<typeof startHost>>) => void): Promise<string[]> {
  const host = await startHost();
  // The length of the log so far marks where the new lines begin; the last slice drops the empty
  // piece after the final line break.
  const before = host.log().length;
  // The clock is replaced only after the host has started, so the start still runs on real timers.
  // Months count from zero, so 1 is February.
  vi.useFakeTimers({ now: new Date(2024, 1, 1, 9, 5, 3, 7) });
  write(host);
  return host.log().slice(before).split('\n').slice(0, -1);
}

const heading = '[2024-02-01 09:05:03.007]';

test('writes the second value in full, but not the options of method logging', async () => {
  const lines = await linesOf(({ container }) => {
    container.get(TYPES.Logger).info('Deep', { a: { b: { c: { d: [1] } } } });
    container.get(TYPES.Logger).debug('Call', { withRef: false });
  });
  expect(lines).toEqual([
    `${heading} [main] [info] Deep { a: { b: { c: { d: [ 1 ] } } } }`,
    `${heading} [main] [debug] Call`,
  ]);
});

test("a page's console line can't pass for a line of the host", async () => {
  const lines = await linesOf(({ runtime, main }) =>
    runtime.app.emit('pageConsole', { level: 'error', text: 'one\r\n[main] two', from: main.contents }),
  );
  // The forged "[main]" stays in the text, behind a heading that names the renderer.
  expect(lines).toEqual([`${heading} [renderer] [error] one`, `${heading} [renderer] [error] [main] two`]);
});

test('no secret reaches the file, whichever way it comes', async () => {
  const lines = await linesOf(({ container, runtime, main }) => {
    container.get(TYPES.Logger).error('Failed', new Error('GET https://a.example/?asc_key=SECRET'));
    container.get(TYPES.Logger).info('Session', { user: { refreshToken: 'SECRET' } });
    runtime.app.emit('pageConsole', { level: 'info', text: '42["AUTH","SECRET"]', from: main.contents });
    main.contents.emit('navigated', { url: 'http://app.localhost/#join/SECRET', isInPage: true, isTopFrame: true });
    void container.get(TYPES.CookiesService).set({ name: 'sid', value: 'SECRET' });
    main.contents.page.sendSync('temporary-storage-set-value', 'previous-login-user-data', 'SECRET');
  });
  expect(lines.join()).not.toContain('SECRET');
  // Without this count the test would also pass if nothing had been written.
  expect(lines.filter((line) => line.includes('***'))).toHaveLength(5);
});

test('a decorated method is logged under its run-time class once it has returned', async () => {
  class Base {
    @loggable
    bare(_secret: string): void {}

    @loggable({ withArguments: true, withElapsedTime: true })
    full(..._args: unknown[]): number {
      // Moves the faked clock that the decorator reads, which makes the elapsed time exactly 3 ms.
      vi.advanceTimersByTime(3);
      return 7;
    }

    @loggable
    failing(): void {
      throw new Error('no');
    }
  }
  class Derived extends Base {}
  const circular: Record<string, unknown> = { a: 1, run() {} };
  // The serializer leaves out an object it has already met, and JSON leaves out functions, so only
  // {"a":1} remains of this one.
  circular.self = circular;

  const lines = await linesOf(() => {
    new Derived().bare('hidden');
    expect(new Base().full('x', circular)).toBe(7);
    expect(() => new Base().failing()).toThrow('no');
  });
  // The failing method has no line, because its exception skips the logging that follows the call.
  expect(lines.map((line) => line.split('[debug] ')[1])).toEqual([
    'Derived.bare',
    'Base.full arg0: "x", arg1: {"a":1} took 3ms',
  ]);
});

test('a full file is set aside, and neither file passes the limit', () => {
  const folder = temporaryFolder();
  const file = new LogFile(join(folder, 'main.log'), 10);
  // With a limit of 10 bytes, "first" and its break take 6, so the next 7 force a move. Then 7 + 3
  // = 10 just fits. The last text is cut to 10 bytes and forces another move, which overwrites the
  // old file and loses "first".
  for (const text of ['first\n', 'second\n', '3rd', 'far more than fits']) file.append(text);
  const contents = readdirSync(folder).map((name) => [name, readFileSync(join(folder, name), 'utf8')]);
  expect(Object.fromEntries(contents)).toEqual({ 'main.old.log': 'second\n3rd', 'main.log': 'far more t' });
});

test('a log that cannot be written says so once and stops nobody', () => {
  // A regular file stands where the log's folder should be, so each append fails.
  const blocked = join(temporaryFolder(), 'a-file');
  writeFileSync(blocked, '');
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  const file = new LogFile(join(blocked, 'main.log'), 10);
  file.append('one');
  file.append('two');
  expect(complaint).toHaveBeenCalledOnce();
});
