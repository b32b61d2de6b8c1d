import { type RequestFailure, wasAborted } from '../../../connection/rest';
import { loginUserManager } from '../../../connection/session';
import { log } from '../../../core/logging';

/** Before the next tries of an errand at which the server has failed. */
const PAUSES_MS = [1000, 3000, 10_000];

interface RoomErrand {
  (roomID: string): void;
  /** Something has happened in the room: an answer that is on its way may not know of it. */
  outdate(roomID: string): void;
}

/** `isOutdated` tells the errand that it will be run once more. */
type Errand = (roomID: string, isOutdated: () => boolean) => Promise<unknown>;

/**
 * Runs an errand once for a whole burst of events in a room, and once more for all that come while it is under way. When the
 * server fails at it, it is tried again: no later event may come, and the chat would go on showing what is not so.
 */
export function oneAtATime(failureText: string, errand: Errand): RoomErrand {
  const isDue = new Map<string, boolean>();

  async function runWhileDue(roomID: string): Promise<void> {
    const isSameSession = loginUserManager.watchSession();
    const pauses = PAUSES_MS.values();
    await Promise.resolve();
    while (isDue.get(roomID)) {
      isDue.set(roomID, false);
      try {
        await errand(roomID, () => Boolean(isDue.get(roomID)));
      } catch (failure) {
        logFailure(failureText, failure as RequestFailure | Error);
        const pauseMs = hasServerFailed(failure as RequestFailure) && pauses.next().value;
        if (!pauseMs) continue;
        await new Promise((resolve) => setTimeout(resolve, pauseMs));
        if (isSameSession()) isDue.set(roomID, true);
      }
    }
    isDue.delete(roomID);
  }

  function ask(roomID: string): void {
    const isRunning = isDue.has(roomID);
    isDue.set(roomID, true);
    if (!isRunning) void runWhileDue(roomID);
  }

  return Object.assign(ask, { outdate: (roomID: string) => void (isDue.has(roomID) && isDue.set(roomID, true)) });
}

/** A refusal would be the same again. */
function hasServerFailed(failure: RequestFailure): boolean {
  const { status = 200 } = failure;
  return !wasAborted(failure) && (status === 0 || status >= 500);
}

/** By its status alone: the body of a failure may hold anything. */
export function logFailure(failureText: string, failure: RequestFailure | Error): void {
  if (failure instanceof Error) log.error(failureText, failure);
  else if (!wasAborted(failure)) log.error(failureText, failure.status ?? failure.statusText);
}
