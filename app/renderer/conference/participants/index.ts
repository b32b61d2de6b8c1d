export { ConferenceParticipantsView } from './ConferenceParticipantsView';
export { copyFrame, followFrames, hasFrame } from './frames';
export { largeVideo } from './pictures';
export { selectMember, sendsPicture, sendsScreen } from './selection';
export { ConferenceAudioView } from './sound/ConferenceAudioView';
export { conferenceCurrentParticipantTemplate } from './tile/conferenceCurrentParticipantTemplate';
export { participantAvatar } from './tile/participantAvatar';
