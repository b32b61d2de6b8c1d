import { checkStillThere } from '../following/refreshChat';
import type { ChatAttributes } from '../record/attributes';
import type { ChatModel } from '../record/ChatModel';
import { roomIDOf } from '../record/roomIds';

type PageLoader = (page: number) => Promise<ChatAttributes[] | undefined>;

/** What an outage can have changed, and the server's entry tells in the same form as its events. */
export function stateOf(chat: ChatAttributes): string {
  const { lastUpdate, lastMessageId, unreadCount, pinned, isMuted, lastOutgoingMessageSeenBy, user, room } = chat;
  const flags = [isMuted, lastOutgoingMessageSeenBy].map(Boolean);
  return JSON.stringify([lastUpdate, lastMessageId, unreadCount || 0, pinned, flags, (user ?? room)?.name]);
}

/** The list as it stood before an outage was made up for. */
export function noteStanding(shown: ChatModel[]) {
  return {
    shown,
    known: new Map(shown.map((chat) => [chat.roomID, { chat, state: stateOf(chat.attributes) }])),
    newestTime: shown.reduce((time, chat) => Math.max(time, chat.get('lastUpdate') ?? 0), 0),
  };
}

export type Standing = ReturnType<typeof noteStanding>;

/**
 * Merges pages from the first until one brings no news. An old chat that merely was not loaded yet is none, or this
 * would load them all. A chat that those pages should have held, and did not, is asked for by itself. Answers
 * how many pages there were, and nothing when one has not come.
 */
export async function catchUp({ shown, known, newestTime }: Standing, mergePage: PageLoader): Promise<number> {
  const isNews = (entry: ChatAttributes) => {
    const before = known.get(roomIDOf(entry) ?? null);
    return before
      ? before.state !== stateOf(before.chat.attributes)
      : shown.length > 0 && (entry.lastUpdate ?? 0) > newestTime;
  };

  const seen = new Set<unknown>();
  let entries: ChatAttributes[] | undefined;
  let page = 0;
  do {
    entries = await mergePage(++page);
    if (!entries) return 0;
    for (const entry of entries) seen.add(roomIDOf(entry));
  } while (entries.some(isNews));

  const reachedTime = entries.at(-1)?.lastUpdate ?? 0;
  for (const chat of shown) {
    if (!chat.roomID || seen.has(chat.roomID) || !chat.hasServerEntry || chat.hasEnded) continue;
    if (chat.get('pinned') || (chat.get('lastUpdate') ?? 0) > reachedTime) checkStillThere(chat.roomID);
  }
  return page;
}
