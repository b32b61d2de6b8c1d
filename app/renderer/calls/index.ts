export { type ConferenceFinishOptions, ConferenceFinishView } from './finish';
