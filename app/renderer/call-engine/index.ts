export { ConferenceCollection } from './conference/ConferenceCollection';
export { type ConferenceMemberAttributes, ConferenceMemberModel } from './conference/ConferenceMemberModel';
export { ConferenceMembersCollection } from './conference/ConferenceMembersCollection';
export { ConferenceModel } from './conference/ConferenceModel';
export {
  type ConferenceParticipantAttributes,
  ConferenceParticipantModel,
} from './conference/ConferenceParticipantModel';
export { ConferenceParticipantsModel } from './conference/ConferenceParticipantsModel';
export { ConferenceService, type CreatedConference, type ParticipantInfo } from './conference/ConferenceService';
export {
  type ConferenceStateAttributes,
  ConferenceStateModel,
  type RemoteControlState,
} from './conference/ConferenceStateModel';
export type { ConferenceAttributes, ConferenceUser } from './conference/records';
export { ROSTER_GROUPS, type RosterGroup } from './conference/rosterGroups';
export type { DeviceProvider, MediaStreamService, StreamRender } from './devices';
// The application's own devices take the place of the library's, which they extend.
export { Camera, type CameraChoice, type DeviceChoice, type DeviceRecord, deviceServices, Microphone } from './devices';
export { EffectFactory } from './effects';
export * from './library';
export { CallManager, callManager } from './manager/CallManager';
export type { CallRequest, CallScreens, ConferenceWindow } from './manager/CallScreens';
export type { OutgoingCall } from './manager/outgoingCall';
export { conferenceRecordingTranslations } from './recording/conferenceRecordingTranslations';
