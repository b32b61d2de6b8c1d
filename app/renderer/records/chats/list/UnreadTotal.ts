import { loginUserManager } from '../../../connection/session';
import { MESSAGE_ENTITY_TYPE } from '../../../core/consts';
import type { ChatMessage } from '../record/attributes';
import type { ChatModel } from '../record/ChatModel';

function mentionsMe(message: ChatMessage | null | undefined): boolean {
  const entities = Array.isArray(message?.entities) ? message.entities : [];
  return entities.some(
    (entity) =>
      entity?.type === MESSAGE_ENTITY_TYPE.MENTION &&
      (!entity.userId || entity.userId === loginUserManager.getUserId()),
  );
}

function shareOf({ attributes: { unreadCount, isMuted, lastMessage } }: ChatModel): number {
  return typeof unreadCount === 'number' && (!isMuted || mentionsMe(lastMessage)) ? unreadCount : 0;
}

/** The sum of the unread messages, kept up to date one chat at a time. A muted chat counts only for a mention. */
export class UnreadTotal {
  value = 0;
  private readonly shares = new Map<ChatModel, number>();

  /** Answers whether the sum has changed. */
  count(chat: ChatModel, share = shareOf(chat)): boolean {
    const difference = share - (this.shares.get(chat) ?? 0);
    if (share) this.shares.set(chat, share);
    else this.shares.delete(chat);
    this.value += difference;
    return difference !== 0;
  }

  forget(chat: ChatModel): boolean {
    return this.count(chat, 0);
  }
}
