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

/** The files whose messages the server has not confirmed. They lie on disk, because page storage has no room for them. */
export const keptFiles = {
  add({ message, ...files }: KeptFile): Promise<unknown> {
    const { localID } = message.socket;
    const stored: Stored = { ...files, localID, owner: currentOwner(), message: encryptText(JSON.stringify(message)) };
    return inTransaction('readwrite', (store) => store.put(stored)).catch(report);
  },

  remove(localID: string): Promise<unknown> {
    return inTransaction('readwrite', (store) => store.delete(localID)).catch(report);
  },

  clear(): Promise<unknown> {
    return inTransaction('readwrite', (store) => store.clear()).catch(report);
  },

  /** Those of the present user on the present server, as they were sent. */
  async read(): Promise<KeptFile[]> {
    const owner = currentOwner();
    if (!owner) return [];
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
