import { loginUserManager } from '../../../connection/session';
import type { MessageReaction } from '../wire/MessageRecord';

/** One reaction's new total, with the ids of those who just gave it or took it back. */
export interface ReactionChange extends Omit<MessageReaction, 'myReaction'> {
  add?: string[];
  del?: string[];
}

/** A new list; known reactions keep their places, and new ones come last. */
export function mergeReactions(
  reactions: readonly MessageReaction[] | null | undefined,
  changes: readonly ReactionChange[],
): MessageReaction[] {
  const ownId = loginUserManager.getUserId() ?? '';
  const byId = new Map(reactions?.map((reaction) => [reaction.id, reaction]));
  for (const { id, type, count, emoji = null, path = null, add, del } of changes) {
    const known = byId.get(id) ?? { id, type, emoji, path, myReaction: false };
    const myReaction = Boolean((known.myReaction || add?.includes(ownId)) && !del?.includes(ownId));
    if (count > 0) byId.set(id, { ...known, count, myReaction });
    else byId.delete(id);
  }
  return [...byId.values()];
}
