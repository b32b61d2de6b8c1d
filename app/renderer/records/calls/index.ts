export { type ActiveConferenceStatus, activeConferenceStatus } from './activeConferenceStatus';
export { type CallHistoryChatAttributes, CallHistoryChatModel, type LastConference } from './CallHistoryChatModel';
export { type CallManagerFace, getCallManager } from './callManager';
export { callUser } from './callUser';
export { chooseWhomToRing, type MemberChoice, type WhomToRing } from './chooseWhomToRing';
export { deleteRoomOf } from './deleteRoomOf';
export type * from './events';
export { goToChat } from './goToChat';
export { type CallWish, startOutgoingCall } from './startOutgoingCall';
