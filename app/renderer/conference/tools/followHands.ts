import type Backbone from 'backbone';
import type { ConferenceStateModel } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { announceLoweredHand, announceRaisedHand } from './handToasts';

interface HandEvent {
  conferenceId: string;
  userId?: string;
  userName?: string;
  raisedHands?: number;
}

/** Writes what the server tells of this call's hands into its state: a click alone never raises one. */
export function followHands(listener: Backbone.View, state: ConferenceStateModel): void {
  const isMine = ({ userId }: HandEvent) => userId === loginUserManager.getUserId();

  const lowerMine = () => {
    if (!state.get('isHandRaised')) return;
    state.set({ isHandRaised: false });
    announceLoweredHand();
  };

  const handlers: Record<string, (event: HandEvent) => void> = {
    [APP_EVENTS.CONFERENCE_HAND_RAISED](event) {
      if (isMine(event)) state.set({ isHandRaised: true });
      else if (state.get('chatModel')?.checkShowHandRaisedUsersToAllWithAdmin()) {
        announceRaisedHand(event.userName ?? '');
      }
    },
    [APP_EVENTS.CONFERENCE_HANDE_LOWERED]: (event) => isMine(event) && lowerMine(),
    [APP_EVENTS.CONFERENCE_HANDE_LOWERED_ALL]: lowerMine,
    [APP_EVENTS.CONFERENCE_RAISED_HAND_COUNTER]: ({ raisedHands }) => state.set({ raisedHands }),
  };

  for (const [name, handle] of Object.entries(handlers)) {
    listener.listenTo(channel('socket-channel'), name, (event: HandEvent) => {
      if (event.conferenceId === state.get('confId')) handle(event);
    });
  }
}
