import type { OpenChat } from '../OpenChat';
import { findPlace, isDivider, type Place } from '../scrolling/places';
import type { ScrollPosition } from '../scrolling/ScrollPosition';

/**
 * Where the button that leads down goes next: to the line above the new messages, or to the message that was read last, and
 * from there to the end.
 */
export function nextStopDown(chat: OpenChat, position: ScrollPosition): { divider?: Place; messageId?: string } {
  const { unreadCount, lastReadMessageId } = chat.chatModel.attributes;
  const divider = findPlace(chat.collection, isDivider);
  if (divider) return position.isBelowView(divider) ? { divider } : {};
  if (!unreadCount || !lastReadMessageId || hasReached(lastReadMessageId, chat, position)) return {};
  return { messageId: lastReadMessageId };
}

/** In sight, be it only in part, or above it: going there would not be the way down. */
function hasReached(id: string, { collection }: OpenChat, position: ScrollPosition): boolean {
  if (position.piecesInSight().some((row) => row.get('_id') === id)) return true;
  const place = findPlace(collection, (row) => row.get('_id') === id);
  return place ? !position.isBelowView(place) : id < String(collection.newestMessageId);
}
