import { isUnanswered, type RequestFailure } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { pageReload } from '../../core/connectivity';
import { CHAT_TYPES, CONFERENCE_STATE } from '../../core/consts';
import type { ConferenceModel } from '../conference/ConferenceModel';
import { ConferenceService } from '../conference/ConferenceService';
import type { CompleteWish } from './outgoingCall';

/**
 * Calls that the user has asked for just as the line broke. The server may have made them all the same, and takes the user
 * for busy then.
 */
export class UnheardCalls {
  private wishes: CompleteWish[] = [];
  private readonly holdReload = pageReload.createHold();

  add(wish: CompleteWish): void {
    this.wishes.push(wish);
    this.holdReload(true);
  }

  forget(): void {
    this.wishes = [];
    this.holdReload(false);
  }

  /** Finds them among the calls that run now. One that rings or is talked is the user's on another device. */
  async settle(running: ConferenceModel[], withdraw: (wish: CompleteWish, confId: string) => void): Promise<void> {
    const wishes = this.wishes.splice(0);
    for (const wish of wishes) {
      const made = running.find((conference) => isMadeFor(wish, conference));
      try {
        if (made && !(await hasRung(made))) withdraw(wish, made.id);
      } catch {
        this.wishes.push(wish);
      }
    }
    this.holdReload(this.wishes.length > 0);
  }
}

function isMadeFor({ roomID }: CompleteWish, { attributes }: ConferenceModel): boolean {
  // Who dials a number names no room, and it may be a colleague's.
  const isMeant = roomID ? attributes.roomID === roomID : attributes.typeUnion !== CHAT_TYPES.ROOM;
  const isTalked = attributes.users?.some(({ status }) => status === CONFERENCE_STATE.talking);
  return isMeant && !isTalked && attributes.userInitiate === loginUserManager.getUserId();
}

/** A call is in the history from its first ring on. Rejects without an answer. */
export async function hasRung({ id }: ConferenceModel): Promise<boolean> {
  try {
    await ConferenceService.getHistoryEntry(id);
    return true;
  } catch (error) {
    const failure = error as RequestFailure;
    if (isUnanswered(failure)) throw failure;
    return failure.status !== 404;
  }
}
