/*
 * Removes a chat's link, after a question if access requests are waiting.
 */
import type Backbone from 'backbone';
import { untilEvent } from '../../core/alerts';
import { type AnyChat, untilChatGoes, untilDemotion } from '../../records/chats';
import { confirmLinkRemoval } from './confirmLinkRemoval';

/** At once, unless people wait behind the link. */
export async function removeLink(chat: AnyChat, requestsCount?: Backbone.Model): Promise<void> {
  // Without a counter, or with an empty one, the count is 0 and no question is asked.
  const doPeopleWait = chat.isWaitingRoomAvailable() && (requestsCount?.get('count') ?? 0) > 0;
  const until = [untilChatGoes(chat.roomID), untilDemotion(chat), untilEvent(chat, 'change:room.link')];
  const room = { isChannel: chat.isReadOnlyChatWithout(), name: chat.getChatInfo().title };
  // The question is built only when somebody waits; otherwise the first half already decides.
  if (!doPeopleWait || (await confirmLinkRemoval(room, until))) chat.removeLink();
}
