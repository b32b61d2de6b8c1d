export { type ConferenceFinishOptions, ConferenceFinishView } from './finish';
export { CallRequestView } from './request/CallRequestView';
