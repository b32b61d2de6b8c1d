import { type RequestFailure, wasAborted } from '../../../connection/rest';
import { log } from '../../../core/logging';

interface RoomErrand {
  (roomID: string): void;
  /** Something has happened in the room: an answer that is on its way may not know of it. */
  outdate(roomID: string): void;
}

/** `isOutdated` tells the errand that it will be run once more. */
type Errand = (roomID: string, isOutdated: () => boolean) => Promise<unknown>;

/** Runs an errand once for a whole burst of events in a room, and once more for all that come while it is under way. */
export function oneAtATime(failureText: string, errand: Errand): RoomErrand {
  const isDue = new Map<string, boolean>();

  async function runWhileDue(roomID: string): Promise<void> {
    await Promise.resolve();
    while (isDue.get(roomID)) {
      isDue.set(roomID, false);
      await errand(roomID, () => Boolean(isDue.get(roomID))).catch((failure) => logFailure(failureText, failure));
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

/** By its status alone: the body of a failure may hold anything. */
export function logFailure(failureText: string, failure: RequestFailure | Error): void {
  if (failure instanceof Error) log.error(failureText, failure);
  else if (!wasAborted(failure)) log.error(failureText, failure.status ?? failure.statusText);
}
