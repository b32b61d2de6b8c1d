export { type ActiveConferenceStatus, activeConferenceStatus } from './activeConferenceStatus';
export {
  type CallHistoryChatAttributes,
  CallHistoryChatModel,
  type CallInfo,
  type LastConference,
} from './CallHistoryChatModel';
export { type CallManagerFace, findCallManager } from './callManager';
export { chooseWhomToRing, type MemberChoice, type WhomToRing } from './chooseWhomToRing';
export { type CallWish, startOutgoingCall } from './startOutgoingCall';
