import { groupBy } from 'underscore';
import * as z from 'zod/mini';
import { privateV2ApiClient, responseContract } from '../../connection/http';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import type { MessageAttributes } from '../../records/messages';
import { everythingUnsent } from './everythingUnsent';
import { keptFiles } from './keptFiles';

const PAGE_SIZE = 100;
const PATIENCE_MS = 5000;
/** Our clock dates the copies, the server's its messages. */
const CLOCK_DIFFERENCE_MS = 24 * 60 * 60 * 1000;

/** Only what is needed: a message of a kind that is new to us must not hide the others. */
const OwnMessagesSchema = z.object({
  list: z.array(z.object({ userID: z.optional(z.string()), localID: z.optional(z.string()) })),
  totalCount: z.number(),
});

/**
 * Whoever quits between a message's arrival and its echo finds it as failed, or its file on the way once more.
 * So the server is asked which of the unsent messages it has. Without an answer, all of them stay.
 */
export async function dropDelivered(): Promise<void> {
  const byRoom = Object.entries(groupBy(await everythingUnsent(), 'roomID'));
  await Promise.all(byRoom.map((room) => dropDeliveredIn(...room)));
}

/** Answers whether the server has. */
export async function dropDeliveredIn(
  roomID: string,
  copies: MessageAttributes[],
  patienceMs = PATIENCE_MS,
): Promise<boolean> {
  if (copies.length === 0) return true;
  try {
    await askAndDrop(roomID, copies, AbortSignal.timeout(patienceMs));
    return true;
  } catch {
    // The client has logged the failure.
    return false;
  }
}

async function askAndDrop(roomID: string, copies: MessageAttributes[], signal: AbortSignal): Promise<void> {
  const unsentIds = new Set(copies.map(({ localID }) => localID));
  const times = copies.map(({ created = 0 }) => created);
  const ownId = loginUserManager.getUserId();
  const question = {
    roomID,
    senderId: ownId,
    minDate: Math.min(...times) - CLOCK_DIFFERENCE_MS,
    maxDate: Math.max(...times) + CLOCK_DIFFERENCE_MS,
    size: PAGE_SIZE,
  };
  let [readCount, totalCount] = [0, 1];
  for (let page = 0; readCount < totalCount && unsentIds.size > 0; page++) {
    const request = { params: { ...question, page }, signal };
    const { data } = await privateV2ApiClient.get('message/search', request).then(responseContract(OwnMessagesSchema));
    readCount += data.list.length;
    totalCount = data.list.length > 0 ? data.totalCount : 0;
    for (const { userID, localID } of data.list) {
      // A local id is unique only to its sender.
      if (!localID || userID !== ownId || !unsentIds.delete(localID)) continue;
      // Its row goes too: the history has the server's own, or brings it with an older page.
      eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: localID, roomID });
      void keptFiles.remove(localID);
    }
  }
}
