import { loggable } from '../../connection/logging';
import { currentOwner } from '../../connection/socket';
import { decryptFile, decryptText, type EncryptedFile, encryptFile, encryptText } from '../../core/cipher';
import { pageReload } from '../../core/connectivity';
import { attempt, log } from '../../core/logging';
import { createFileDatabase } from '../../core/storage';
import type { OutgoingMessage, SendOptions } from '../outgoing/OutgoingMessage';

interface Files {
  content: File;
  /** The reduced picture, which goes up after the file. */
  preview?: File;
}

interface KeptMessage {
  message: OutgoingMessage;
  options?: SendOptions;
}

interface KeptFile extends KeptMessage {
  /** Deciphers them, which a count of the messages can spare. */
  open(): Promise<Files>;
}

interface Stored {
  localID: string;
  owner?: string;
  /** The message as enciphered JSON, like everything else that people write. */
  message: string;
  options?: SendOptions;
  /** As they are when a quit was faster than the cipher. Earlier versions knew nothing else. */
  content: EncryptedFile | File;
  preview?: EncryptedFile | File;
}

const { writeInTurn, erase, settle, readAll } = createFileDatabase<Stored>(
  'unsent-files',
  (save) => pageReload.beSavedBy(save),
  (error) => log.error('Unsent files are kept in memory only:', loggable(error)),
);

/** Of those that this page has sent. One may arrive before its turn to be written has come. */
const awaited = new Set<string>();

const decrypt = (file: EncryptedFile | File) => (file instanceof File ? file : decryptFile(file));

/** The files whose messages the server has not confirmed. They lie on disk, because page storage has no room for them. */
export const keptFiles = {
  add({ message, options, content, preview }: KeptMessage & Files): void {
    const { localID } = message.socket;
    const entry = { localID, owner: currentOwner(), message: encryptText(JSON.stringify(message)), options };
    const putting = (files: Pick<Stored, 'content' | 'preview'>) => (store: IDBObjectStore) =>
      void (awaited.has(localID) && store.put({ ...entry, ...files }));
    awaited.add(localID);
    writeInTurn(async () => {
      if (!awaited.has(localID)) return undefined;
      return putting({ content: await encryptFile(content), preview: preview && (await encryptFile(preview)) });
    }, putting({ content, preview }));
  },

  settle,

  remove(localID: string): Promise<unknown> {
    awaited.delete(localID);
    return erase(localID);
  },

  /** Those of the present user on the present server, as they were sent. */
  async read(): Promise<KeptFile[]> {
    const owner = currentOwner();
    if (!owner) return [];
    const all = await readAll();
    const files: KeptFile[] = [];
    for (const { message, options, content, preview } of all.filter((stored) => stored.owner === owner)) {
      attempt('The message of an unsent file is unreadable', () => {
        const kept = { message: JSON.parse(decryptText(message)), options };
        const open = async () => {
          const opened = { content: await decrypt(content), preview: preview && (await decrypt(preview)) };
          if (content instanceof File) keptFiles.add({ ...kept, ...opened });
          return opened;
        };
        files.push({ ...kept, open });
      });
    }
    return files.sort((one, other) => compareSending(one.message, other.message));
  },

  /** Whoever has sent them from this machine. */
  async owners(): Promise<{ localID: string; owner?: string }[]> {
    return (await readAll()).map(({ localID, owner }) => ({ localID, owner }));
  },
};

/** Files that were sent together may bear the same time. */
function compareSending(one: OutgoingMessage, other: OutgoingMessage): number {
  return Number(one.local.created) - Number(other.local.created) || one.socket.operationId - other.socket.operationId;
}
