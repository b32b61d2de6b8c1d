import { attention } from '../../core/attention';
import type { OpenChat } from '../OpenChat';

/** For reading. What is unread and was never notified of, as after an outage, waits for a user who is in another window. */
export function isInSight({ chatModel }: OpenChat): boolean {
  const mayHaveNews = Boolean(chatModel.get('unreadCount') || chatModel.mayBeOutdated);
  return attention.isPageInSight && !(attention.mayLackNews && mayHaveNews);
}
