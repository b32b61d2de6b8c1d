import { loggable } from '../../connection/logging';
import { currentOwner } from '../../connection/socket';
import { decryptText, encryptText } from '../../core/cipher';
import { attempt, log } from '../../core/logging';
import { createDatabase } from '../../core/storage';
import type { OutgoingMessage, SendOptions } from '../outgoing/OutgoingMessage';

interface KeptFile {
  message: OutgoingMessage;
  content: File;
  /** The reduced picture, which goes up after the file. */
  preview?: File;
  options?: SendOptions;
}

interface Stored extends Omit<KeptFile, 'message'> {
  localID: string;
  owner?: string;
  /** The message as enciphered JSON, like everything else that people write. */
  message: string;
}

const inTransaction = createDatabase('unsent-files', 'files', { keyPath: 'localID' });
const report = (error: unknown) => log.error('Unsent files are kept in memory only:', loggable(error));

type Change = (store: IDBObjectStore) => void;
const waiting: Change[] = [];
let lastWrite = Promise.resolve();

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

/** Changes that come together, or during a write, share the next: one each took seconds, and a quit lost the rest. */
function write(change: Change): Promise<void> {
  waiting.push(change);
  lastWrite = lastWrite.then(writeWaiting);
  return lastWrite;
}

/** The files whose messages the server has not confirmed. They lie on disk, because page storage has no room for them. */
export const keptFiles = {
  add({ message, ...files }: KeptFile): Promise<unknown> {
    const { localID } = message.socket;
    const stored: Stored = { ...files, localID, owner: currentOwner(), message: encryptText(JSON.stringify(message)) };
    return write((store) => store.put(stored));
  },

  remove(localID: string): Promise<unknown> {
    return write((store) => store.delete(localID));
  },

  /** Those of the present user on the present server, as they were sent. */
  async read(): Promise<KeptFile[]> {
    const owner = currentOwner();
    if (!owner) return [];
    await lastWrite;
    const all = await inTransaction('readonly', (store): IDBRequest<Stored[]> => store.getAll()).catch(report);
    const files: KeptFile[] = [];
    for (const { message, ...file } of all?.result.filter((stored) => stored.owner === owner) ?? []) {
      attempt('The message of an unsent file is unreadable', () =>
        files.push({ ...file, message: JSON.parse(decryptText(message)) }),
      );
    }
    return files.sort((one, other) => compareSending(one.message, other.message));
  },
};

/** Files that were sent together may bear the same time. */
function compareSending(one: OutgoingMessage, other: OutgoingMessage): number {
  return Number(one.local.created) - Number(other.local.created) || one.socket.operationId - other.socket.operationId;
}
