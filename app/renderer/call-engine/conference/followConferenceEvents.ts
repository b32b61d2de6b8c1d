/*
 * Passes call events from the event bus and the socket channel to the conference that each event
 * names, and the browser's network state to all living conferences. The two tables tie event names
 * to handlers built by `toNamed`, which finds the record through `livingConferences`. One call
 * starts all the listening, and the function it returns ends it.
 */
import { APP_EVENTS, type BusEvents, channel, eventBus, type Handlers, type SocketChannel } from '../../core/bus';
import { route } from '../../records/living';
import { type ConferenceEvent, type ConferenceFollower, livingConferences } from './livingConferences';

/**
 * Events name their conference in either of two fields; `confId` wins when both are there. An
 * event without a payload is dropped.
 */
function toNamed(deliver: (conference: ConferenceFollower, event: ConferenceEvent) => void) {
  return (event?: ConferenceEvent | null) => {
    if (event) livingConferences.tell(event.confId ?? event.conferenceId, (conference) => deliver(conference, event));
  };
}

const end = toNamed((conference) => conference.handleConferenceEnd());
const answer = toNamed((conference) => conference.handleConferenceParticipantAnswer());

const BUS_EVENTS = {
  [APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT]: end,
  [APP_EVENTS.CONFERENCE_CANCEL_MINE]: end,
  [APP_EVENTS.CONFERENCE_CANCEL_MINE_ANOTHER]: end,
  [APP_EVENTS.CONFERENCE_EXIT_MINE]: toNamed((conference) => conference.handleConferenceExit()),
  [APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER]: toNamed((conference) => conference.handleConferenceWaiting()),
  [APP_EVENTS.CONFERENCE_ANSWER_MINE]: answer,
  [APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT]: answer,
} satisfies Handlers<BusEvents>;

/**
 * Raising and lowering share one handler: a lowered hand is told by leaving out the time.
 */
const CHANNEL_EVENTS = {
  [APP_EVENTS.CONFERENCE_SET_AS_TEMP_SPEAKER]: toNamed((conference, event) =>
    conference.handleTempSpeakerToggle(event, 'set'),
  ),
  [APP_EVENTS.CONFERENCE_UNSET_AS_TEMP_SPEAKER]: toNamed((conference, event) =>
    conference.handleTempSpeakerToggle(event, 'unset'),
  ),
  [APP_EVENTS.CONFERENCE_HAND_RAISED]: toNamed((conference, event) =>
    conference.handleHandToggle(event, event.handRaisedAt),
  ),
  [APP_EVENTS.CONFERENCE_HANDE_LOWERED]: toNamed((conference, event) => conference.handleHandToggle(event)),
  [APP_EVENTS.CONFERENCE_HANDE_LOWERED_ALL]: toNamed((conference) => conference.handleAllHandsLowered()),
} satisfies Handlers<SocketChannel>;

/**
 * Brings the server's call events to the conferences that they name. Begins after the call manager has begun to listen:
 * for every event the manager acts first, and the record finds the call as it left it. Answers the way to stop.
 */
export function followConferenceEvents(): () => void {
  const controller = new AbortController();
  // The conferences are looked up when the network changes, so records made after the start are
  // told too.
  const tellAll = (state: number) => () => {
    for (const conference of livingConferences.all()) conference.handleSystemConnection(state);
  };
  // The controller itself serves as the options object, since it has a `signal` property. One
  // `abort` therefore removes both listeners.
  addEventListener('online', tellAll(1), controller);
  addEventListener('offline', tellAll(0), controller);
  const stops = [route(eventBus, BUS_EVENTS), route(channel('socket-channel'), CHANNEL_EVENTS)];
  return () => {
    controller.abort();
    for (const stop of stops) stop();
  };
}
