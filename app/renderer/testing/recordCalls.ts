import { type ConferenceAttributes, type ConferenceModel, ConferenceService, callManager } from '../call-engine';
import { PlainRequest } from '../call-engine/testing/PlainRequest';
import { SilentWindow } from '../call-engine/testing/SilentWindow';
import { socketIOManager } from '../connection/socket';
import { APP_EVENTS, eventBus } from '../core/bus';
import { CONFERENCE_STATE } from '../core/consts';
import { injector } from '../core/injector';
import { log } from '../core/logging';
import { soundManager } from '../core/sounds';
import type { OutgoingCall } from '../records/calls';
import { loadSettingsView } from '../settings';
import type { Stage } from './openStage';

const ENDINGS: Record<string, string> = { conference_exit: 'leave', conference_cancel: 'end for all' };
const PLACEMENTS = {
  docked: { modal: true, fullScreen: false },
  small: { modal: false, fullScreen: false },
};

const idOf = (roomID: string) => `call of ${roomID}`;

/**
 * The page's call manager, until the stage closes, with a server that makes no call for it and tells of others' calls.
 * Notes what users ask of the manager, and how they end a call. Calls have neither sound nor window.
 */
export function recordCalls(stage: Pick<Stage, 'onClose'>) {
  const asked: OutgoingCall[] = [];
  const ended: string[] = [];
  const emit = (name: string) => {
    if (name in ENDINGS) ended.push(`${ENDINGS[name]} ${callManager.conference?.roomID}`);
  };
  let refuse = () => {};
  const keepWaiting: typeof ConferenceService.createConference = (...request) => {
    refuse = () => request[6]?.({ status: 404 } as never);
    return undefined as never;
  };

  eventBus.on(APP_EVENTS.START_OUTGOING_CALL, (call) => asked.push(call));
  injector.set('call.screens', {
    loadConferenceView: async () => SilentWindow,
    CallRequestView: PlainRequest,
    loadSettingsView,
  });
  const socket = Object.create(socketIOManager, { emit: { value: emit } });
  callManager.init(socket, undefined, undefined, undefined, soundManager, log);
  Object.assign(ConferenceService, { createConference: keepWaiting });
  // No server knows of these calls: its list would end them.
  Object.assign(callManager.conferenceCollection, { fetch: () => Promise.resolve() });
  stage.onClose(() => {
    Reflect.deleteProperty(ConferenceService, 'createConference');
    callManager.stopListening();
  });

  return {
    asked,
    /** In the order of the clicks, as "leave" or "end for all" with the room's id. */
    ended,
    /** A call that runs in this room without the user. */
    add(roomID: string, call: ConferenceAttributes = {}): ConferenceModel {
      const fields = { _id: idOf(roomID), roomID, status: CONFERENCE_STATE.talking, ...call };
      return callManager.conferenceCollection.add(fields) as ConferenceModel;
    },
    /** Somebody calls this room, and it rings here. */
    ring(roomID: string): void {
      if (callManager.phase.name === 'placing') refuse();
      const call = { id: idOf(roomID), roomID, typeUnion: Number(roomID.split('-')[0]), userInitiate: 'caller' };
      eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, call);
    },
    /** The user takes the call of this room, and its window opens. */
    async join(roomID: string, placement: keyof typeof PLACEMENTS = 'docked'): Promise<ConferenceModel> {
      this.ring(roomID);
      eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_MINE, { confId: idOf(roomID), participantToken: 'token' });
      await callManager.conferenceChainPromise;
      this.place(placement);
      return callManager.conference as ConferenceModel;
    },
    place(placement: keyof typeof PLACEMENTS): void {
      callManager.conferenceState.set(PLACEMENTS[placement]);
    },
    /** The server refuses the call that the user has asked for, or tells that theirs is over. */
    end(): void {
      if (callManager.phase.name === 'placing') refuse();
      else eventBus.trigger(APP_EVENTS.CONFERENCE_CANCEL_MINE, { confId: callManager.conference?.id });
    },
  };
}
