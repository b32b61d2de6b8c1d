import Backbone from 'backbone';
import { asRecord } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { isFirstMessageIdNewer } from '../../core/helpers';
import { type ChatModel, FoundMessageChatModel } from '../../records/chats';
import { BEFORE_ALL_MESSAGES, PAGE_SIZE } from '../../records/messages';
import type { OpenChat } from '../OpenChat';
import { findPlace, isDivider } from '../scrolling/places';
import type { Goal } from '../scrolling/ScrollPosition';

export interface Target {
  id: string;
  isHighlighted?: boolean;
  /** Where the row stood when the user left it. */
  top?: number;
}

/** Others name a message by its id, by a plain record or by a model. */
export function idOfMessage(message: unknown): string | undefined {
  const id = typeof message === 'string' ? message : recordOf(message)._id;
  return typeof id === 'string' && id ? id : undefined;
}

export function recordOf(message: unknown): Record<string, unknown> {
  return message instanceof Backbone.Model ? message.attributes : asRecord(message);
}

/** The message at which the chat opens: the one that was asked for, else where the user left off. */
export function takeTarget(chat: ChatModel): Target | undefined {
  const asked = idOfMessage(
    chat instanceof FoundMessageChatModel ? chat.get('message') : appStateManager.getMessageToGo(),
  );
  appStateManager.clearMessageToGo();
  if (asked) return { id: asked, isHighlighted: true };
  const kept = appStateManager.getChatScrollPosition(chat.roomID ?? '');
  const [id, { top }] = [idOfMessage(kept), recordOf(kept)];
  return id ? { id, top: Number(top) || 0 } : undefined;
}

/** Where the chat opens the next time. A plain record, so that the app state holds on to nothing of this history. */
export function keepPlace(roomID: string, target: Partial<Target> = {}): void {
  const { id: _id, top } = target;
  appStateManager.setChatScrollPosition(roomID, _id ? { _id, top } : undefined);
}

/**
 * The message around which the first page is asked for; none for the newest page. In a chat that was never read, the first
 * unread message is the very first.
 */
export function openingAnchor(chat: ChatModel, target: Target | undefined): string | undefined {
  const { lastReadMessageId, unreadCount = 0 } = chat.attributes;
  return target?.id ?? (lastReadMessageId || (unreadCount >= PAGE_SIZE ? BEFORE_ALL_MESSAGES : undefined));
}

/** Where the view stands on the first page. */
export function landingGoal({ chatModel, collection }: OpenChat, target: Target | undefined): Goal {
  const firstAfter = (id: string) => findPlace(collection, (row) => isFirstMessageIdNewer(row.get('_id') ?? '', id));
  if (target) {
    const place = findPlace(collection, (row) => row.get('_id') === target.id) ?? firstAfter(target.id);
    return { place, block: target.isHighlighted ? 'center' : 'start', top: target.top };
  }
  if (!chatModel.get('unreadCount')) return {};
  // There is no divider when an older server's page begins behind its place.
  const place = findPlace(collection, isDivider) ?? firstAfter(chatModel.get('lastReadMessageId') ?? '');
  return { place, block: 'center' };
}
