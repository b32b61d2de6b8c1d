import { loggable } from '../../connection/logging';
import { currentOwner } from '../../connection/socket';
import { decryptText, encryptText } from '../../core/cipher';
import { attempt, log } from '../../core/logging';
import { createFileDatabase } from '../../core/storage';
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

const { write, readAll } = createFileDatabase<Stored>('unsent-files', (error) =>
  log.error('Unsent files are kept in memory only:', loggable(error)),
);

/** The files whose messages the server has not confirmed. They lie on disk, because page storage has no room for them. */
export const keptFiles = {
  add({ message, ...files }: KeptFile): Promise<unknown> {
    const { localID } = message.socket;
    const stored: Stored = { ...files, localID, owner: currentOwner(), message: encryptText(JSON.stringify(message)) };
    return write((store) => store.put(stored));
  },

  /** Settles when all that was added before lies on disk. */
  settle(): Promise<void> {
    return write(() => {});
  },

  remove(localID: string): Promise<unknown> {
    return write((store) => store.delete(localID));
  },

  /** Those of the present user on the present server, as they were sent. */
  async read(): Promise<KeptFile[]> {
    const owner = currentOwner();
    if (!owner) return [];
    const all = await readAll();
    const files: KeptFile[] = [];
    for (const { message, ...file } of all.filter((stored) => stored.owner === owner)) {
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
