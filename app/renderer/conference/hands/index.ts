export { FoundHandRaisingParticipants } from './FoundHandRaisingParticipants';
