import type Backbone from 'backbone';
import type { AnyChat } from '../../records/chats';
import { confirmLinkRemoval } from './confirmLinkRemoval';

/** At once, unless people wait behind the link. */
export function removeLink(chat: AnyChat, requestsCount?: Backbone.Model): void {
  const doPeopleWait = chat.isWaitingRoomAvailable() && (requestsCount?.get('count') ?? 0) > 0;
  if (doPeopleWait) confirmLinkRemoval(chat.isReadOnlyChatWithout(), () => chat.removeLink());
  else chat.removeLink();
}
