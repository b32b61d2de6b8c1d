export { ConferenceParticipantMenuView } from './ConferenceParticipantMenuView';
export { openStatistics } from './openStatistics';
export { ParticipantStatisticsView } from './ParticipantStatisticsView';
export { participantMenuTranslations } from './participantMenuTranslations';
