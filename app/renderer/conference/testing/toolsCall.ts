import {
  type Conference,
  type ConferenceAttributes,
  ConferenceModel,
  type ConferenceStateAttributes,
  ConferenceStateModel,
} from '../../call-engine';
import { obeyWishes } from '../../call-engine/testing/obeyWishes';

type Sending = Partial<Record<'audio' | 'video', Record<string, number>>>;

/** A talking call of twelve, as its window hands it to the bar. `sending` holds the figures of what the user sends. */
export function toolsCall(attributes: Partial<ConferenceAttributes> = {}, facts: ConferenceStateAttributes = {}) {
  const sending: Sending = {};
  const stream = { getAudioStatistics: () => sending.audio, getVideoStatistics: () => sending.video };
  const me = {
    isStreamingAudio: () => Boolean(sending.audio),
    isStreamingVideo: () => Boolean(sending.video),
    getMediaStream: () => stream,
  };
  const conference = { getMe: () => me, getParticipants: () => Array(11).fill({}) } as unknown as Conference;
  const model = new ConferenceModel({
    _id: 'call',
    roomID: '3-team',
    typeUnion: 3,
    callType: 'regular_call',
    status: 2,
    created: Date.now() - 754_000,
    name: 'Spring release',
    usersCount: 24,
    userStatus: 2,
    ...attributes,
  });
  const state = new ConferenceStateModel({
    confId: 'call',
    speaker: true,
    microphone: true,
    camera: false,
    fullScreen: true,
    modal: false,
    isMosaicVideo: true,
    screenSharingParticipants: [],
    ...facts,
  });
  // Unless the facts say what the devices do.
  obeyWishes(state).set(facts);
  return { model, state, conference, sending };
}
