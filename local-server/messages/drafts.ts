import { z } from 'zod';
import type { Chat } from '../chats/Chat';
import { recount } from '../chats/counters';
import { type Entry, findEntry, saveEntry } from '../chats/entries';
import { found, Id, type ServerState, type User } from '../core';
import { Entities, Text } from './content';
import { canSee, findMessage } from './Message';
import { messageRecord } from './messageRecord';

export const DraftSchema = z.object({
  message: Text.default(''),
  entities: Entities.optional(),
  repliedMessageId: Id.optional(),
  forwardMessageId: z.array(Id).max(1000).optional(),
});

type Draft = z.infer<typeof DraftSchema>;

export function saveDraft(state: ServerState, me: User, chat: Chat, draft: Draft | null): void {
  if (draft) saveEntry(state, me._id, chat, { draft: JSON.stringify(draft), isListed: 1, lastUpdate: state.now() });
  else saveEntry(state, me._id, chat, { draft: null });
  recount(state, chat.roomID, me._id);
  const entry = found(findEntry(state, me._id, chat.roomID), 'Chat');
  const draftMessage = draftRecord(state, entry) ?? null;
  state.sendTo(me._id, 'draft_self', { roomID: chat.roomID, draftMessage, lastUpdate: entry.lastUpdate });
}

/** With the whole messages that it answers or forwards, as far as its author can still see them. */
export function draftRecord(state: ServerState, { draft: json, userId }: Entry) {
  if (!json) return undefined;
  const draft: Draft = JSON.parse(json);
  const recordOf = (id?: string) => {
    const message = findMessage(state, id);
    return message && canSee(state, userId, message) ? messageRecord(state, message, userId) : undefined;
  };
  return {
    ...draft,
    repliedMessage: recordOf(draft.repliedMessageId),
    forwardMessage: draft.forwardMessageId?.flatMap((id) => recordOf(id) ?? []),
  };
}
