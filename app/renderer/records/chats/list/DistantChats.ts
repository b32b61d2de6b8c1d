import { offlineManager } from '../../../connection/offline';
import { webApiHolder } from '../../../connection/rest';
import { RetryTimer } from '../../../connection/socket';
import { attention } from '../../../core/attention';
import { listOfAnswer } from '../../living';
import { logFailure } from '../following/oneAtATime';
import { refreshChat } from '../following/refreshChat';
import type { ChatAttributes } from '../record/attributes';
import type { ChatModel } from '../record/ChatModel';
import { roomIDOf } from '../record/roomIds';
import { stateOf } from './catchUp';

/**
 * Finds what an outage has hidden far down the list, below the pages that were merged after it. One page at a time, each
 * after a longer pause: when the server has restarted, everybody is back at once.
 */
export class DistantChats {
  private readonly pauses = new RetryTimer();
  private run = 0;

  stop(): void {
    this.run++;
    this.pauses.reset();
  }

  look(chats: ChatModel[], page: number): void {
    this.stop();
    this.readNext(chats.filter(isSuspect), page);
  }

  private readNext(chats: ChatModel[], page: number): void {
    if (chats.length === 0) return;
    const { run } = this;
    this.pauses.schedule(async () => {
      const entries = await readPage(page);
      if (run !== this.run) return;
      if (entries) this.readNext(checkPage(chats, entries), page + 1);
      // The return of the network begins anew.
      else if (!offlineManager.showStatus) this.readNext(chats, page);
    });
  }
}

/** The server's entry has not been read since the outage. */
function isSuspect(chat: ChatModel): boolean {
  return Boolean(chat.mayBeOutdated) && !chat.hasEnded;
}

/** Nothing is merged, so that no event has to be set against the page. */
async function readPage(page: number): Promise<ChatAttributes[] | undefined> {
  try {
    return listOfAnswer(await webApiHolder.requireClient().get(`/user/history/${page}`));
  } catch (failure) {
    logFailure(`Page ${page} of the chats could not be compared`, failure as Error);
  }
}

/** Asks for each chat that the page tells anew, or should have held and did not. Answers those that lie further down. */
function checkPage(chats: ChatModel[], entries: ChatAttributes[]): ChatModel[] {
  const listed = new Map<unknown, ChatAttributes>(entries.map((entry) => [roomIDOf(entry), entry]));
  const reachedTime = entries.at(-1)?.lastUpdate ?? 0;
  const isDue = (chat: ChatModel) => (chat.get('lastUpdate') ?? 0) > reachedTime;
  const isStale = (chat: ChatModel) => {
    const entry = listed.get(chat.roomID);
    return entry ? stateOf(entry) !== stateOf(chat.attributes) : isDue(chat);
  };
  const suspects = chats.filter(isSuspect);
  // The open one stays under its user's hands. It is asked for when it is opened again.
  for (const { roomID } of suspects.filter(isStale)) if (roomID && !attention.isOpen(roomID)) refreshChat(roomID);
  const missing = suspects.filter(({ roomID }) => !listed.has(roomID));
  // A page without any of them lies below what was loaded.
  return missing.length < chats.length ? missing.filter((chat) => !isDue(chat)) : [];
}
