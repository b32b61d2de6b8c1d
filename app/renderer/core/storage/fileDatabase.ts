import { difference, union } from 'underscore';
import { attempt } from '../logging';
import { plainStorage } from '../page-encryption';
import { createDatabase } from './database';

type Change = (store: IDBObjectStore) => void;

interface FileDatabase<Stored> {
  write(change: Change): Promise<void>;
  /**
   * For content that takes a while to prepare: one after the other, because a hundred photos at once would fill the memory.
   * A quit cannot wait for that, and makes the change `atOnce`.
   */
  writeInTurn(prepare: () => Promise<Change | undefined>, atOnce: Change): void;
  /** For good, even if the page is left before the disk's turn comes. */
  erase(localID: string): Promise<void>;
  /** Settles when all that was to be written by now lies on disk, in its turn or at a quit. */
  settle(): Promise<void>;
  /** Nothing when it cannot be read. */
  readAll(): Promise<Stored[]>;
}

/**
 * Files by their `localID`. Changes that come together, or during a write, share the next: one each took seconds, and a
 * quit lost the rest.
 */
export function createFileDatabase<Stored>(
  name: string,
  /** Takes what to do at a quit, and answers the way to forget it. */
  beSavedBy: (save: () => void) => () => void,
  report: (error: unknown) => void,
): FileDatabase<Stored> {
  const inTransaction = createDatabase(name, 'files', { keyPath: 'localID' });
  const waiting: Change[] = [];
  let lastWrite = Promise.resolve();
  let lastTurn = Promise.resolve();
  let allStored: Promise<unknown> = lastTurn;

  async function writeWaiting(): Promise<void> {
    const changes = waiting.splice(0);
    if (changes.length === 0) return;
    const makeAll: Change = (store) => {
      for (const change of changes) change(store);
    };
    await inTransaction('readwrite', makeAll).catch(async () => {
      // One file that cannot be read must not cost the others their copies.
      for (const change of changes) await inTransaction('readwrite', change).catch(report);
    });
  }

  function write(change: Change): Promise<void> {
    waiting.push(change);
    lastWrite = lastWrite.then(writeWaiting);
    return lastWrite;
  }

  // Page storage is quicker than the disk, and tells the next page what this one had no time for.
  const erasedKey = `ls_erased_${name}`;
  const erased = () => plainStorage.getItem(erasedKey)?.split('\n') ?? [];

  function noteErased(localIds: string[]): void {
    attempt('What is being erased could not be noted', () => {
      if (localIds.length > 0) plainStorage.setItem(erasedKey, localIds.join('\n'));
      else plainStorage.removeItem(erasedKey);
    });
  }

  async function erase(...localIds: string[]): Promise<void> {
    noteErased(union(erased(), localIds));
    await write((store) => {
      for (const localID of localIds) store.delete(localID);
    });
    noteErased(difference(erased(), localIds));
  }

  return {
    write,
    erase,

    writeInTurn(prepare, atOnce) {
      const isStored = new Promise<void>((resolve) => {
        const forget = beSavedBy(() => void write(atOnce).then(resolve));
        lastTurn = lastTurn.then(async () => {
          const change = await prepare().catch(report);
          if (change) await write(change);
          forget();
          resolve();
        });
      });
      allStored = Promise.all([allStored, isStored]);
    },

    settle: () => allStored.then(() => lastWrite),

    async readAll() {
      const left = erased();
      await (left.length > 0 ? erase(...left) : lastWrite);
      const all = await inTransaction('readonly', (store): IDBRequest<Stored[]> => store.getAll()).catch(report);
      return all?.result ?? [];
    },
  };
}
