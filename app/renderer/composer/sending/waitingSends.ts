import { loginUserManager } from '../../connection/session';
import { createEvents } from '../../core/bus';
import { FileUploadHelper } from '../../message-actions';
import type { ChatModel, Draft } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { examineAgain, isBeingExamined, keptAttachments, PendingAttachments, untilExamined } from '../attachments';
import { putBack } from '../drafts/putBack';

/** All that one Enter takes out of the composer. */
interface Sending {
  chat: ChatModel;
  attachments: MessageModel[];
  /** What is written beside them, for when they cannot leave. */
  draft: Draft | null;
  /** Of the server, to an edit that goes before. */
  answer?: Promise<boolean>;
  leave(attachments: MessageModel[]): void;
}

interface Waiting extends Omit<Sending, 'attachments' | 'answer'> {
  attachments: PendingAttachments;
  /** Known when all have been examined. */
  areSound: Promise<boolean>;
  forgetDraft(): void;
}

const countForwarded = (draft: Draft | null) => [draft?.forwardMessageId ?? []].flat().length;

/** A single file and the first of a reply carry the text, which else goes alone. */
function isCaption(draft: Draft | null, fileCount: number): boolean {
  return countForwarded(draft) === 0 && (fileCount === 1 || (fileCount > 1 && Boolean(draft?.repliedMessageId)));
}

/** As they will leave. */
function countMessages({ attachments: { length }, draft }: Waiting): number {
  return length + countForwarded(draft) + Number(Boolean(draft?.message) && !isCaption(draft, length));
}

const byRoom = new Map<string, Waiting[]>();

/**
 * What was sent while its files were still being examined, and whatever was sent behind it. It leaves in this order, and
 * in its own chat, whichever is open by then. When one of the files cannot be sent, all waits for the user again.
 */
class WaitingSends {
  /** "change", whenever something has come or gone. */
  readonly events = createEvents();

  isBusy(roomID: string): boolean {
    return byRoom.has(roomID);
  }

  /** How many files the room's sends wait for. Nothing when none waits. */
  countIn(roomID: string): number | undefined {
    return byRoom.get(roomID)?.reduce((sum, { attachments }) => sum + attachments.filter(isBeingExamined).length, 0);
  }

  /** Of all chats. */
  get messageCount(): number {
    return [...byRoom.values()].flat().reduce((sum, waiting) => sum + countMessages(waiting), 0);
  }

  /** Leaves at once unless something is in its way. */
  add({ chat, draft, answer, leave, ...sending }: Sending): void {
    const roomID = chat.roomID ?? '';
    const attachments = new PendingAttachments(sending.attachments);
    attachments.forEach(examineAgain);
    const before = byRoom.get(roomID);
    if (!before && !answer && !attachments.some(isBeingExamined)) {
      void this.release({ attachments, draft, leave });
      return;
    }
    const forgetDraft = draft ? keptAttachments.addDraft(roomID, draft) : () => {};
    const areSound = Promise.all([untilExamined(attachments.models), answer ?? true]).then((all) => all.every(Boolean));
    const waiting = { chat, attachments, draft, leave, areSound, forgetDraft };
    if (before) before.push(waiting);
    else void this.run(roomID, [waiting]);
    this.events.trigger('change');
  }

  /** The user has thought better of it, or one of the files cannot be sent. */
  takeBack(roomID: string): void {
    const all = byRoom.get(roomID);
    const [first] = all ?? [];
    byRoom.delete(roomID);
    if (!all || !first) return;
    const attachments = all.flatMap((each) => each.attachments.handOver());
    putBack(
      first.chat,
      attachments,
      all.map(({ draft }) => draft),
    );
    for (const { forgetDraft } of all) forgetDraft();
    this.events.trigger('change');
  }

  /** The user signs out, and has agreed to lose them. */
  drop(): void {
    const all = [...byRoom.values()].flat();
    byRoom.clear();
    for (const { attachments, forgetDraft } of all) {
      attachments.remove([...attachments.models]);
      attachments.release();
      forgetDraft();
    }
    this.events.trigger('change');
  }

  private async run(roomID: string, queue: Waiting[]): Promise<void> {
    byRoom.set(roomID, queue);
    const stopFollowing = loginUserManager.onSessionEnd(() => {
      byRoom.delete(roomID);
      for (const { attachments } of queue) attachments.release();
    });
    for (let [next] = queue; next; [next] = queue) {
      const areSound = await next.areSound;
      if (byRoom.get(roomID) !== queue) break;
      if (!areSound) {
        this.takeBack(roomID);
        break;
      }
      queue.shift();
      void this.release(next);
      next.forgetDraft();
    }
    stopFollowing();
    if (byRoom.get(roomID) === queue) byRoom.delete(roomID);
    this.events.trigger('change');
  }

  private async release({
    attachments,
    draft,
    leave,
  }: Pick<Waiting, 'attachments' | 'draft' | 'leave'>): Promise<void> {
    const sent = [...attachments.models];
    leave(sent);
    const caption = isCaption(draft, sent.length) ? draft : null;
    for (const [index, attachment] of sent.entries())
      keptAttachments.letLeave(attachment, index === 0 ? caption : null);
    // A quit meanwhile must find each in one place at least.
    if (sent.length > 0) await FileUploadHelper.untilKept();
    attachments.remove(sent);
    attachments.release();
  }
}

export const waitingSends = new WaitingSends();
