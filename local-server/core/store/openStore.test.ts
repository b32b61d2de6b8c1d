/*
 * Checks that openStore moves aside what it cannot read and starts with an empty store. One helper
 * leaves data marked as version 1; the other opens the same folder as version 2, checks the new
 * store and its single warning, and gives the path of the folder set aside.
 */
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { folderForTest } from '../../testing';
import { openStore } from './openStore';

function leaveOlderData(folder: string): void {
  const { store } = openStore(folder, 1);
  // The version is written by hand, since openStore leaves it at 0, which counts as new.
  store.define("CREATE TABLE notes (text TEXT); INSERT INTO notes VALUES ('Keep me'); PRAGMA user_version = 1");
  store.close();
}

function openAsNewer(folder: string) {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  const { store, isNew } = openStore(folder, 2);
  onTestFinished(() => store.close());
  // The folder's parent must hold nothing else, or a stranger's name could be found here.
  const aside = readdirSync(dirname(folder)).find((name) => name !== basename(folder)) ?? '';
  expect([isNew, store.tableNames(), warn.mock.calls]).toEqual([true, [], [[expect.stringContaining(`"${aside}"`)]]]);
  return join(dirname(folder), aside);
}

test('data of another schema version are set aside whole, with one sentence that says where', () => {
  const folder = folderForTest();
  leaveOlderData(folder);
  const { store } = openStore(openAsNewer(folder), 1);
  onTestFinished(() => store.close());
  expect(store.column('SELECT text FROM notes')).toEqual(['Keep me']);
});

test('so is a file that is no database', () => {
  const folder = folderForTest();
  mkdirSync(folder);
  writeFileSync(join(folder, 'server.db'), 'Not a database. '.repeat(100));
  expect(readdirSync(openAsNewer(folder))).toContain('server.db');
});
