export { ConferenceHeaderView } from './ConferenceHeaderView';
