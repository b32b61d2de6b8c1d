import { sortBy } from 'underscore';
import { loggable } from '../../connection/logging';
import { loginUserManager } from '../../connection/session';
import { currentOwner } from '../../connection/socket';
import { decryptContent, decryptText, encryptContent, encryptText } from '../../core/cipher';
import { pageReload } from '../../core/connectivity';
import { getRandomString } from '../../core/helpers';
import { attempt, log } from '../../core/logging';
import { createFileDatabase } from '../../core/storage';
import { everythingUnsent } from '../../message-actions';
import type { Draft } from '../../records/chats';
import { type MessageAttributes, MessageModel } from '../../records/messages';
import { lacksContent, pickFile, untilExamined } from './pickedFiles';

/** What may lie on disk for all chats together. */
const MAX_BYTES = 500 * 1024 * 1024;
/** Nobody comes back for those of a guest, or of a user who has left. */
const MAX_AGE_MS = 30 * 24 * 60 * 60 * 1000;

interface Entry {
  roomID?: string;
  /** Of a document, which has no content of its own. */
  document?: MessageAttributes;
  file?: { name: string; type: string; lastModified: number };
  /** What was written beside files that had not left yet. */
  draft?: Draft;
}

interface Stored {
  localID: string;
  owner: string;
  created: number;
  /** The entry as enciphered JSON. */
  entry: string;
  /** Enciphered, too, unless a quit was faster: then it is a `File`. Missing when there was no room for it. */
  content?: Blob;
}

export interface LeftBehind {
  attachments: MessageModel[];
  drafts: Draft[];
  /** The names of files whose content is not there. */
  lost: string[];
}

/** What was there before this session of the page, by room. */
interface Former {
  isCurrent(): boolean;
  byRoom: Promise<Map<string, Stored[]>>;
}

const { write, writeInTurn, erase, readAll } = createFileDatabase<Stored>(
  'pending-files',
  (save) => pageReload.beSavedBy(save),
  (error) => log.error('Attachments are kept in memory only:', loggable(error)),
);

/** Of the content of each entry that this session knows of. */
const sizes = new Map<string, number>();
let lastCreated = 0;
let former: Former | undefined;

/** Under which the words lie that leave as the caption of a file. */
const captionOf = (localID: string) => `caption ${localID}`;

function put(localID: string, entry: Entry): Stored | undefined {
  const owner = currentOwner();
  if (!owner) return undefined;
  // They come back in this order, however fast they were picked.
  lastCreated = Math.max(lastCreated + 1, Date.now());
  const stored = { localID, owner, created: lastCreated, entry: encryptText(JSON.stringify(entry)) };
  void write((store) => store.put(stored));
  return stored;
}

/** They have been sent, and are about to be kept as messages. */
const leaving = new Set<string>();

/** False for what has been sent, taken out or refused meanwhile, or is too much for the disk. */
function takeRoom(localID: string, sizeBytes: number): boolean {
  const usedBytes = [...sizes].reduce((sum, [id, size]) => sum + (id === localID ? 0 : size), 0);
  const hasRoom = sizes.has(localID) && !leaving.has(localID) && usedBytes + sizeBytes <= MAX_BYTES;
  if (hasRoom) sizes.set(localID, sizeBytes);
  return hasRoom;
}

function keepContent(stored: Stored, attachment: MessageModel): void {
  const { localID } = stored;
  // Once examined, it is a copy of what was picked.
  const present = () => attachment.get('tempFile') as File;
  const put = (store: IDBObjectStore, content: Blob) =>
    void (takeRoom(localID, present().size) && store.put({ ...stored, content }));
  writeInTurn(
    async () => {
      await untilExamined([attachment]);
      if (!takeRoom(localID, present().size)) return undefined;
      const content = await encryptContent(present());
      return (store) => put(store, content);
    },
    (store) => put(store, present()),
  );
}

async function readFormer(): Promise<Map<string, Stored[]>> {
  const earlier = [...sizes.keys()];
  const owner = currentOwner();
  // A quit may have come when they were kept as messages already, and here still.
  const sent = new Set((await everythingUnsent()).flatMap(({ attachmentID: id }) => (id ? [id, captionOf(id)] : [])));
  const found = await readAll();
  // Not before: what the last session has left may have been on its way to a slow disk until now.
  for (const localID of earlier) sizes.delete(localID);
  const all = found.filter(({ localID }) => !sizes.has(localID));
  const byRoom = new Map<string, Stored[]>();
  for (const stored of sortBy(all, 'created')) {
    const { localID, created, content } = stored;
    if (sent.has(localID) || created < Date.now() - MAX_AGE_MS) {
      void erase(localID);
      continue;
    }
    sizes.set(localID, content?.size ?? 0);
    const { roomID = '' } = stored.owner === owner ? entryOf(stored) : {};
    if (roomID) byRoom.set(roomID, [...(byRoom.get(roomID) ?? []), stored]);
  }
  return byRoom;
}

function formerOfSession(): Former {
  if (former?.isCurrent()) return former;
  former = { isCurrent: loginUserManager.watchSession(), byRoom: readFormer() };
  return former;
}

async function takeFormer(roomID: string): Promise<Stored[]> {
  const { byRoom, isCurrent } = formerOfSession();
  const all = await byRoom;
  const stored = isCurrent() ? all.get(roomID) : undefined;
  all.delete(roomID);
  return stored ?? [];
}

function entryOf({ entry }: Stored): Entry {
  let read: Entry = {};
  attempt('An attachment that was kept is unreadable', () => {
    read = JSON.parse(decryptText(entry));
  });
  return read;
}

async function contentOf({ content }: Stored): Promise<Blob | undefined> {
  try {
    return content instanceof File ? content : content && (await decryptContent(content));
  } catch (error) {
    log.error('The content of an attachment is unreadable:', loggable(error));
    return undefined;
  }
}

/**
 * What waits to be sent, for a page that is loaded anew, a restart or the next session of the same user on the same server.
 * Texts have the server's drafts; no draft can hold a file.
 */
export const keptAttachments = {
  add(attachment: MessageModel): void {
    const { localID = '', roomID, tempFile, nerloDocument } = attachment.attributes;
    if (sizes.has(localID) || lacksContent(attachment)) return;
    sizes.set(localID, 0);
    if (nerloDocument) {
      put(localID, { roomID, document: attachment.attributes });
    } else if (tempFile) {
      const { name, type, lastModified } = tempFile;
      const stored = put(localID, { roomID, file: { name, type, lastModified } });
      if (stored) keepContent(stored, attachment);
    }
  },

  /** Beside files that are about to leave. Answers the way to forget it. */
  addDraft(roomID: string, draft: Draft): () => void {
    const localID = `draft ${getRandomString()}`;
    // On a slow disk, what was left by the session before may still be on its way from there.
    sizes.set(localID, 0);
    put(localID, { roomID, draft });
    return () => {
      sizes.delete(localID);
      void erase(localID);
    };
  },

  /**
   * What is not on the disk yet need not come there any more. Its caption does: a crash may come before both are kept as a
   * message.
   */
  letLeave({ attributes: { localID = '', roomID } }: MessageModel, caption: Draft | null = null): void {
    leaving.add(localID);
    if (!caption) return;
    sizes.set(captionOf(localID), 0);
    put(captionOf(localID), { roomID, draft: caption });
  },

  remove({ attributes: { localID = '' } }: MessageModel): void {
    leaving.delete(localID);
    for (const id of [localID, captionOf(localID)]) if (sizes.delete(id)) void erase(id);
  },

  /** What was left in the chat before this session of the page. It is handed out once. Large files take a while. */
  async restore(roomID: string, onFound?: () => void): Promise<LeftBehind> {
    const left: LeftBehind = { attachments: [], drafts: [], lost: [] };
    const all = await takeFormer(roomID);
    if (all.length > 0) onFound?.();
    for (const stored of all) {
      const { localID } = stored;
      const { document, file, draft } = entryOf(stored);
      // It is kept anew, enciphered.
      if (stored.content instanceof File) sizes.delete(localID);
      const content = await contentOf(stored);
      if (document) left.attachments.push(new MessageModel(document));
      else if (file && content)
        left.attachments.push(pickFile(new File([content], file.name, file), { localID, roomID }));
      else void erase(localID);
      if (draft) left.drafts.push(draft);
      else if (file && !content) left.lost.push(file.name);
    }
    return left;
  },

  /** At the start of a session. Once a message has arrived, nobody knows any more which attachment it was. */
  async dropSent(): Promise<void> {
    await formerOfSession().byRoom;
  },

  async drop(roomID: string): Promise<void> {
    for (const { localID } of await takeFormer(roomID)) void erase(localID);
  },
};
