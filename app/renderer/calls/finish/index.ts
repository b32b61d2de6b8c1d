export { type ConferenceFinishOptions, ConferenceFinishView } from './ConferenceFinishView';
