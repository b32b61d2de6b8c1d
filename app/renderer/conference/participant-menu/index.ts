export { ConferenceParticipantMenuView } from './ConferenceParticipantMenuView';
export { openStatistics } from './openStatistics';
export { participantMenuTranslations } from './participantMenuTranslations';
