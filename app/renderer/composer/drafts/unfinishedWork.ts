import { currentOwner } from '../../connection/socket';
import { pageReload } from '../../core/connectivity';
import { MessageModel } from '../../records/messages';
import { endAttachment } from '../attachments';
import { toMarkup } from '../editor/WrittenText';
import { keptEdits } from './keptTexts';

export interface LeftEdit {
  message: MessageModel;
  markup: string;
  isDeleted?: boolean;
  /** When its words were on their way to the server. */
  saved?: SavedEdit;
}

export interface SavedEdit {
  message: MessageModel;
  markup: string;
  text: string;
  /** Unknown until the server has answered. */
  isTaken?: boolean;
  /** Something else has begun meanwhile, so that its words stand nowhere any more. */
  isLeft?: boolean;
}

interface Unfinished {
  attachments: MessageModel[];
  /** Picked, and not yet examined when the chat was left. */
  files: File[];
  edit?: LeftEdit;
}

interface Waiting extends Unfinished {
  owner?: string;
  releaseReload(): void;
}

/** From before the page was left. */
function keptWork(roomID: string): Unfinished | undefined {
  const { record, message = '', entities } = keptEdits.get(roomID) ?? {};
  if (!record?._id) return undefined;
  const markup = toMarkup(message, entities, { withoutAddresses: true });
  return { attachments: [], files: [], edit: { message: new MessageModel(record), markup } };
}

const waiting = new Map<string, Waiting>();

function end({ attachments, edit, releaseReload }: Waiting): void {
  attachments.forEach(endAttachment);
  edit?.message.release();
  releaseReload();
}

/**
 * Files and a changed edit, which no draft can hold. They wait in this page until their chat is opened again; the edit
 * outlives the page, too.
 */
export const unfinishedWork = {
  keep(roomID: string, work: Unfinished): void {
    const { attachments, files, edit } = work;
    if (!edit && attachments.length + files.length === 0) return;
    edit?.message.once('destroy', () => Object.assign(edit, { isDeleted: true }));
    const kept = { ...work, owner: currentOwner(), releaseReload: pageReload.hold() };
    // At a sign-out, the session ends before the chat closes.
    if (kept.owner) waiting.set(roomID, kept);
    else end(kept);
  },

  /** Answers nothing of another user's. */
  take(roomID: string): Unfinished | undefined {
    const work = waiting.get(roomID);
    waiting.delete(roomID);
    if (!work) return keptWork(roomID);
    if (work.owner && work.owner === currentOwner()) {
      work.releaseReload();
      return work;
    }
    end(work);
  },

  /** Nobody knows when the user may write there again, and the page cannot wait for that. */
  letReload(roomID: string): void {
    waiting.get(roomID)?.releaseReload();
  },

  drop(roomID: string): void {
    keptEdits.drop(roomID);
    const work = waiting.get(roomID);
    waiting.delete(roomID);
    if (work) end(work);
  },

  clear(): void {
    for (const work of waiting.values()) end(work);
    waiting.clear();
  },
};
