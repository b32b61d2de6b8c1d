import type { InfiniteData } from '@tanstack/react-query';
import { HAND_RAISING_PARTICIPANTS_PAGE_SIZE, type HandRaisingPage, type RaisedHand } from '../../calls';

export type HandPages = InfiniteData<HandRaisingPage, number>;

const size = HAND_RAISING_PARTICIPANTS_PAGE_SIZE;

export const HAND_RISING_DEFAULT_PAGE: HandPages = {
  pages: [{ totalCount: 0, page: 1, size, users: [] }],
  pageParams: [1],
};

/** Whoever moved to another page between two requests is in both. */
export function participantsIn(data?: HandPages): RaisedHand[] {
  const byId = new Map<string, RaisedHand>();
  for (const user of data?.pages.flatMap(({ users }) => users) ?? []) {
    if (!byId.has(user._id)) byId.set(user._id, user);
  }
  return [...byId.values()];
}

export function transformHandRaisingParticipantsToPages(entries: RaisedHand[], totalCount: number): HandRaisingPage[] {
  return Array.from({ length: Math.ceil(entries.length / size) }, (_, index) => {
    return { page: index + 1, size, totalCount, users: entries.slice(index * size, (index + 1) * size) };
  });
}

/** Entries that `change` gives back keep their identity, so that only the others are drawn again. */
export function changeEach(data: HandPages, change: (entry: RaisedHand) => RaisedHand): HandPages {
  return { ...data, pages: data.pages.map((page) => ({ ...page, users: page.users.map(change) })) };
}
