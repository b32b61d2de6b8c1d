import { currentOwner } from '../../connection/socket';
import { createEvents } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { MessageModel } from '../../records/messages';
import { keptAttachments, PendingAttachments } from '../attachments';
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
  /** Follows the server until that has answered, also when the edit is closed. */
  latest: MessageModel;
  markup: string;
  text: string;
  /** Whether it is taken. */
  answer: Promise<boolean>;
  resolve(isTaken: boolean): void;
  /** Unknown until the server has answered. */
  isTaken?: boolean;
  /** Something else has begun meanwhile, so that its words stand nowhere any more. */
  isLeft?: boolean;
}

interface Unfinished {
  attachments: MessageModel[];
  edit?: LeftEdit;
}

interface Waiting {
  attachments: PendingAttachments;
  edit?: LeftEdit;
  owner?: string;
  releaseReload(): void;
}

/** Refused by the server while its writer went on to something else, or from before the page was left. */
export function keptEdit(roomID: string): LeftEdit | undefined {
  const [kept] = keptEdits.of(roomID);
  if (!kept) return undefined;
  const markup = toMarkup(kept.message, kept.entities, { withoutAddresses: true });
  return { message: new MessageModel(kept.record), markup };
}

const waiting = new Map<string, Waiting>();

function end({ attachments, edit, releaseReload }: Waiting): void {
  attachments.release();
  edit?.message.release();
  releaseReload();
}

/**
 * Files and a changed edit, which no draft can hold. They wait in this page until their chat is opened again, and outlive
 * the page, too.
 */
export const unfinishedWork = {
  /** "back", with the room, when something has come for a chat that may be open. */
  events: createEvents(),

  /** On their way to the server, the last one of each message. Their chats may have been left since. */
  savedEdits: new Map<string, SavedEdit>(),

  keep(roomID: string, { attachments, edit }: Unfinished): void {
    if (!edit && attachments.length === 0) return;
    edit?.message.once('destroy', () => Object.assign(edit, { isDeleted: true }));
    const releaseReload = edit ? pageReload.hold() : () => {};
    const kept = { attachments: new PendingAttachments(attachments), edit, owner: currentOwner(), releaseReload };
    // At a sign-out, the session ends before the chat closes.
    if (kept.owner) waiting.set(roomID, kept);
    else end(kept);
  },

  /** They were no longer in the composer, and stand there again before all others. */
  putBack(roomID: string, attachments: MessageModel[]): void {
    const work = waiting.get(roomID);
    if (work) work.attachments.add(attachments, { at: 0 });
    else this.keep(roomID, { attachments });
    this.events.trigger('back', roomID);
  },

  /** Answers nothing of another user's. */
  take(roomID: string): Unfinished | undefined {
    const work = waiting.get(roomID);
    waiting.delete(roomID);
    if (!work) return undefined;
    if (work.owner && work.owner === currentOwner()) {
      work.releaseReload();
      const attachments = work.attachments.handOver();
      work.attachments.release();
      return { attachments, edit: work.edit };
    }
    end(work);
  },

  /** Nobody knows when the user may write there again, and the page cannot wait for that. */
  letReload(roomID: string): void {
    const work = waiting.get(roomID);
    work?.releaseReload();
    work?.attachments.letReload();
  },

  /** The chat is gone. */
  drop(roomID: string): void {
    keptEdits.drop(roomID);
    const work = waiting.get(roomID);
    waiting.delete(roomID);
    work?.attachments.remove([...work.attachments.models]);
    if (work) end(work);
    void keptAttachments.drop(roomID);
  },

  /** The server has its words. */
  dropEdit(roomID: string, messageID: string): void {
    keptEdits.drop(roomID, messageID);
    const work = waiting.get(roomID);
    if (work?.edit?.message.id !== messageID) return;
    work.edit.message.release();
    work.releaseReload();
    work.edit = undefined;
  },

  clear(): void {
    // Nobody hears an answer any more.
    this.savedEdits.clear();
    for (const work of waiting.values()) end(work);
    waiting.clear();
  },
};
