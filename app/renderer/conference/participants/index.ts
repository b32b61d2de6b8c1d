export { ConferenceParticipantsView } from './ConferenceParticipantsView';
export { selectMember, sendsPicture } from './selection';
export { ConferenceAudioView } from './sound/ConferenceAudioView';
export { conferenceCurrentParticipantTemplate } from './tile/conferenceCurrentParticipantTemplate';
export { participantAvatar } from './tile/participantAvatar';
export { PARTICIPANT_VIDEO_MODE } from './tile/TileVideos';
