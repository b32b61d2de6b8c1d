import { createHash } from 'node:crypto';
import { mkdirSync, renameSync } from 'node:fs';
import { basename, join } from 'node:path';
import Database from 'libsql';
import { Store } from './Store';

const UNUSED = 0;

/** Derived from the tables themselves, so that nobody can forget to raise it. */
export function schemaVersionOf(tables: string): number {
  return createHash('sha256').update(tables.replace(/\s+/g, ' ')).digest().readUIntBE(0, 3) + 1;
}

/** Opens the database in the folder, or one in memory. A folder that this version cannot read is set aside. */
export function openStore(folder: string | undefined, schemaVersion: number): { store: Store; isNew: boolean } {
  if (!folder) return { store: new Store(new Database(':memory:')), isNew: true };
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const store = new Store(new Database(join(folder, 'server.db')));
  const found = versionIn(store);
  if (found === schemaVersion || found === UNUSED) {
    store.define('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
    return { store, isNew: found === UNUSED };
  }
  store.close();
  const aside = `${folder}-${Date.now()}`;
  renameSync(folder, aside);
  console.warn(
    `The local server cannot read its earlier data, has set it aside as "${basename(aside)}" and starts afresh.`,
  );
  return openStore(folder, schemaVersion);
}

function versionIn(store: Store): number | undefined {
  try {
    return store.value<number>('PRAGMA user_version');
  } catch (error) {
    if (/not a database|malformed/.test(String(error))) return undefined;
    throw error;
  }
}
