/*
 * Subscribes a view to the socket's hand events and turns them into state changes and toasts. Each
 * event first passes a check of its conference id, then a split between the user's own hand and
 * those of others. The subscription ends with the listener's stopListening() or remove().
 */
import type Backbone from 'backbone';
import type { ConferenceEvent, ConferenceStateModel } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { announceLoweredHand, announceRaisedHand } from './handToasts';

/** Writes what the server tells of this call's hands into its state: a click alone never raises one. */
export function followHands(listener: Backbone.View, state: ConferenceStateModel): void {
  const isMine = ({ userId }: ConferenceEvent) => userId === loginUserManager.getUserId();

  // Lowering a hand that is not up does nothing, so a repeated event, or one that lowers all
  // hands, brings no needless toast.
  const lowerMine = () => {
    if (!state.get('isHandRaised')) return;
    state.set({ isHandRaised: false });
    announceLoweredHand();
  };

  // The id is read when the event arrives, not when subscribing, so a later change of confId is
  // respected.
  const inThisCall = (handle: (event: ConferenceEvent) => void) => (event: ConferenceEvent) => {
    if (event.conferenceId === state.get('confId')) handle(event);
  };

  listener.listenTo(channel('socket-channel'), {
    [APP_EVENTS.CONFERENCE_HAND_RAISED]: inThisCall((event) => {
      if (isMine(event)) state.set({ isHandRaised: true });
      else if (state.get('chatModel')?.checkShowHandRaisedUsersToAllWithAdmin()) {
        // Without a chat model, or when its check says no, the hands of others go unannounced.
        announceRaisedHand(event.userName ?? '');
      }
    }),
    [APP_EVENTS.CONFERENCE_HANDE_LOWERED]: inThisCall((event) => isMine(event) && lowerMine()),
    [APP_EVENTS.CONFERENCE_HANDE_LOWERED_ALL]: inThisCall(lowerMine),
    [APP_EVENTS.CONFERENCE_RAISED_HAND_COUNTER]: inThisCall(({ raisedHands }) => state.set({ raisedHands })),
  });
}
