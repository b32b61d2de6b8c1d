export { ConferenceParticipantsView } from './ConferenceParticipantsView';
export { ConferenceAudioView } from './sound/ConferenceAudioView';
export { default as conferenceCurrentParticipantTemplate } from './tile/conferenceCurrentParticipantTemplate.hbs';
export { participantAvatar } from './tile/participantAvatar';
export { PARTICIPANT_VIDEO_MODE } from './tile/TileVideos';
