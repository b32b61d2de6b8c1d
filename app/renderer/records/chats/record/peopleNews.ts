import { APP_EVENTS, channel, type Handlers, type SocketChannel } from '../../../core/bus';
import type { PageOptions } from '../../living';
import type { PresenceEvent, UserChangedEvent } from '../../users';
import { livingChats } from './BaseChatModel';

const { byUser } = livingChats;

/** What the server tells of the person in a private chat. */
export const PEOPLE_EVENTS = {
  [APP_EVENTS.USER_DATA_CHANGE]: (change: UserChangedEvent) =>
    byUser.tell(change._id, (chat) => chat.handleUserDataChange(change)),
  [APP_EVENTS.ONLINE_STATUS]: (report: PresenceEvent) =>
    byUser.tell(report.userId, (chat) => chat.handleUserStatusChange(report)),
  [APP_EVENTS.IN_CALL_STATUS]: (report: PresenceEvent) =>
    byUser.tell(report.userId, (chat) => chat.handleUserInCallStatusChange(report)),
} satisfies Handlers<SocketChannel>;

/**
 * Listens while a list is on its way, which may have been written before somebody came online. Answers how to tell that
 * to the list's entries.
 */
export function keepPeopleNews(): () => void {
  const news: (() => void)[] = [];
  const keep = (name: string, event: unknown) => {
    const take = PEOPLE_EVENTS[name as keyof typeof PEOPLE_EVENTS];
    if (take) news.push(() => take(event as PresenceEvent & UserChangedEvent));
  };
  const socket = channel('socket-channel');
  socket.on('all', keep);
  return () => {
    socket.off(null, keep);
    for (const tell of news) tell();
  };
}

/** For the fetch of a page: its entries hear what was told of their people while it was on its way. */
export function withPeopleNews(options: PageOptions): PageOptions {
  const tellPeopleNews = keepPeopleNews();
  return {
    ...options,
    complete: (...outcome: unknown[]) => {
      tellPeopleNews();
      (options.complete as ((...outcome: unknown[]) => void) | undefined)?.(...outcome);
    },
  } as PageOptions;
}
