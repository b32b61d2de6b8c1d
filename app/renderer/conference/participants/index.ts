export { ConferenceAudioView } from './ConferenceAudioView';
export { ConferenceParticipantsView } from './ConferenceParticipantsView';
export { default as conferenceCurrentParticipantTemplate } from './conferenceCurrentParticipantTemplate.hbs';
export { participantAvatar } from './participantAvatar';
export { PARTICIPANT_VIDEO_MODE } from './TileVideos';
