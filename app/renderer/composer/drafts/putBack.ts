import { createDeferred } from '../../../shared/createDeferred';
import { loginUserManager } from '../../connection/session';
import { tell } from '../../core/alerts';
import type { ChatModel, Draft } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { keptAttachments } from '../attachments';
import { composerText } from '../composerTexts';
import { roomDrafts } from './roomDrafts';
import { unfinishedWork } from './unfinishedWork';

/** Puts what has not left after all above what has been written and picked since, whether or not the chat is open. */
export function putBack(chat: ChatModel, attachments: MessageModel[], drafts: readonly (Draft | null)[]): void {
  if (attachments.length > 0) unfinishedWork.putBack(chat.roomID ?? '', attachments);
  for (const draft of [...drafts].reverse()) if (draft) roomDrafts.of(chat).takeBack(draft);
}

const comingBack = new Map<string, Promise<void>>();

/** Nothing unless files of the chat are still being read from the disk. What was written beside them leaves with them. */
export const untilFormerIsBack = (roomID: string): Promise<void> | undefined => comingBack.get(roomID);

/** What stood in the chat's composer, or was about to leave it, when the page was left. */
export async function bringBackFormer(chat: ChatModel): Promise<void> {
  const roomID = chat.roomID ?? '';
  const isBack = createDeferred();
  try {
    await putBackFormer(chat, () => comingBack.set(roomID, isBack));
  } finally {
    // The chat may have been opened again meanwhile, which finds nothing more.
    if (comingBack.get(roomID) === isBack) comingBack.delete(roomID);
    isBack.resolve();
  }
}

async function putBackFormer(chat: ChatModel, onFound: () => void): Promise<void> {
  const isSameSession = loginUserManager.watchSession();
  const { attachments, drafts, lost } = await keptAttachments.restore(chat.roomID ?? '', onFound);
  if (!isSameSession()) {
    for (const attachment of attachments) attachment.release();
    return;
  }
  putBack(chat, attachments, drafts);
  if (lost.length === 0) return;
  void tell({ title: composerText('not-kept'), message: lost.join(', '), isAlert: true });
}
