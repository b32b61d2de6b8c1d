export { ConferenceMemberModel } from './conference/ConferenceMemberModel';
export { ConferenceMembersCollection } from './conference/ConferenceMembersCollection';
export { ConferenceModel } from './conference/ConferenceModel';
export {
  type ConferenceParticipantAttributes,
  ConferenceParticipantModel,
} from './conference/ConferenceParticipantModel';
export { ConferenceParticipantsModel } from './conference/ConferenceParticipantsModel';
export { ConferenceService } from './conference/ConferenceService';
export {
  type CallDevice,
  type ConferenceStateAttributes,
  ConferenceStateModel,
  type DeviceUse,
} from './conference/ConferenceStateModel';
export type { ConferenceEvent } from './conference/livingConferences';
export type { ConferenceAttributes } from './conference/records';
export { ROSTER_GROUPS, type RosterGroup } from './conference/rosterGroups';
export type { DeviceProvider } from './devices';
// The application's own devices take the place of the library's, which they extend.
export { Camera, type DeviceRecord, deviceServices, Microphone, Screen } from './devices';
export { EffectFactory, EffectFailure } from './effects';
export type { RecordingNotice } from './events';
export * from './library';
export { callManager, callServices } from './manager/CallManager';
export type { CallScreens, ConferenceWindow } from './manager/CallScreens';
export { untilCallEnds } from './manager/untilCallEnds';
