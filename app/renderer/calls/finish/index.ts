export { ConferenceFinishView } from './ConferenceFinishView';
