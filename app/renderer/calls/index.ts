export { type ConferenceFinishOptions, ConferenceFinishView } from './finish';
export { openMemberPicker } from './member-picker/openMemberPicker';
export { CallRequestView } from './request/CallRequestView';
