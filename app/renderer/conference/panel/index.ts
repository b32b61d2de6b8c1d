export { ConferenceInfoPanelView } from './ConferenceInfoPanelView';
