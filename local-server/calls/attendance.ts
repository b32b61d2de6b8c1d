/*
 * Watches the running calls with one timer per Attendant. Each round reads the calls afresh and
 * either ends a call that has stayed unanswered too long or handles its places: ringing that has
 * run out, then participants whose client is away. How long a client has been away is remembered
 * only in memory, in goneSince. The timer stops itself when no call is left, so wake has to be
 * called again for the next one.
 */
import { perServer, type ServerState } from '../core';
import {
  CALL_STATUS,
  type Conference,
  isInCall,
  isPrivate,
  mediaOf,
  type Place,
  placesIn,
  runningConferences,
} from './Conference';
import { endConference } from './ending';
import { leave, missRungOut } from './takingPart';

const ROUND_MS = 1000;
const RINGING_MS = 45_000;
const ABSENCE_MS = 30_000;
const NOTE_MS = 10_000;

/** Goes round while calls run: ends what nobody answers, and sees off whose client has gone for good. */
class Attendant {
  private timer?: NodeJS.Timeout;
  /**
   * From call id and user id to the time when the client was first found missing.
   */
  private readonly goneSince = new Map<string, number>();

  constructor(private readonly state: ServerState) {}

  wake(): void {
    // Waking twice keeps the one timer. unref lets the process exit although the timer is still
    // set.
    this.timer ??= setInterval(() => this.lookRound(), ROUND_MS).unref();
  }

  rest(): void {
    clearInterval(this.timer);
    // Without this, wake would take the cleared timer for a running one and never start again.
    this.timer = undefined;
    this.goneSince.clear();
  }

  private lookRound(): void {
    // An error ends this round only; the timer goes on and the next round tries again.
    try {
      const conferences = runningConferences(this.state);
      if (conferences.length === 0) this.rest();
      for (const conference of conferences) this.state.store.change(() => this.attend(conference));
    } catch (error) {
      console.error('The local server failed to look after its calls', error);
    }
  }

  private attend(conference: Conference): void {
    const places = placesIn(this.state, conference.id);
    const isUnanswered = places.every(({ status }) => status !== CALL_STATUS.talking);
    // A group call that has rung is not ended by this limit, even if nobody talks. A private call
    // created at 100000 ends in the first round from 145000 on, unless somebody is talking.
    const isLimited = isPrivate(conference) || !conference.hasRung;
    if (isLimited && isUnanswered && this.state.now() - conference.created >= RINGING_MS) {
      endConference(this.state, conference);
      return;
    }
    missRungOut(this.state, conference, places);
    const now = this.state.now();
    // Written at most every ten seconds, not in each round, and only while some client is in the
    // call.
    if (now - conference.seenAt >= NOTE_MS && places.some(({ device }) => device !== null)) {
      this.state.store.run('UPDATE conferences SET seenAt = ? WHERE id = ?', now, conference.id);
    }
    for (const place of places.filter((each) => isInCall(each) && this.hasGone(conference, each))) {
      leave(this.state, conference, place.userId);
    }
  }

  /** A reload of the page, or a broken line, is no farewell: both the socket and the media have to stay away. */
  private hasGone(conference: Conference, { userId, mediaId, device }: Place): boolean {
    const key = `${conference.id} ${userId}`;
    // A place without a device has no client to miss, so it counts as present.
    const isThere =
      device === null ||
      this.state.lines.of(userId).some(({ processId }) => processId === device) ||
      mediaOf(this.state, conference)?.find(mediaId)?.isOnline;
    if (isThere) {
      this.goneSince.delete(key);
      return false;
    }
    const now = this.state.now();
    // The first miss only notes the time. Missed first at 10000, a client counts as gone from
    // 40000 on; if it shows up in between, the entry is deleted and the wait starts anew.
    const since = this.goneSince.get(key) ?? now;
    this.goneSince.set(key, since);
    return now - since >= ABSENCE_MS;
  }
}

export const attendantOf = perServer(
  (state) => new Attendant(state),
  (attendant) => attendant.rest(),
);
