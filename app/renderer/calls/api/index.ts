export { conferenceApi } from './conferenceApi';
export { HAND_RAISING_SOCKET } from './handRaisingSocket';
export {
  HAND_RAISING_PARTICIPANTS_PAGE_SIZE,
  type HandRaisingPage,
  handRaisingUserListQueries,
  type RaisedHand,
} from './handRaisingUserListQueries';
export type { ConferenceParticipantStatistics, ConferenceStatistics } from './statisticsSchemas';
export { ConferenceParticipantsStatisticsParamsDtoSchema } from './statisticsSchemas';
