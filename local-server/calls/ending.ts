import type { ClientLine, ServerState } from '../core';
import { CALL_STATUS, type Conference, changePlace, findConference, isInCall, mediaOf, placesIn } from './Conference';
import { showInCall } from './inCall';
import { tellChange } from './records';

interface Ending {
  /** Who ended it for all, and with which client. */
  userId?: string;
  line?: ClientLine;
  /** Now, unless the end is only noticed now. */
  at?: number;
}

/** Every member hears of the end, also who never joined: no other event takes the call off their screens. */
export function endConference(state: ServerState, conference: Conference, ending: Ending = {}): void {
  const { id: confId } = conference;
  if (!findConference(state, confId)) return;
  const { userId, line, at = state.now() } = ending;
  const places = placesIn(state, confId);
  for (const place of places) {
    if (isInCall(place)) showInCall(state, place.userId, false);
    const status = FINAL_STATUS[place.status] ?? place.status;
    changePlace(state, place, { status, ended: place.ended ?? at });
  }

  const ids = places.map(({ userId }) => userId);
  if (userId) {
    const ownLines = state.lines.of(userId);
    state.sendToLines(line ? [line] : [], 'conference_cancel_mine', { confId });
    state.sendToLines(
      ownLines.filter((each) => each !== line),
      'conference_cancel_mine_another',
      { confId },
    );
  }
  state.sendTo(
    ids.filter((id) => id !== userId),
    'conference_cancel_participant',
    { confId },
  );
  // Before the rows go: the history reads them.
  tellChange(state, conference, at);
  state.store.run('DELETE FROM conferences WHERE id = ?', confId);
  state.store.afterCommit(() => void mediaOf(state, conference)?.end());
}

const FINAL_STATUS: Record<number, number> = {
  [CALL_STATUS.calling]: CALL_STATUS.missed,
  [CALL_STATUS.talking]: CALL_STATUS.finished,
};
