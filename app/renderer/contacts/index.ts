export { callPhoneNumber, isDialable } from './card/callPhoneNumber';
export { mailtoHref } from './card/mailtoHref';
export { openContactDetails } from './card/openContactDetails';
export { usePhoneValidity } from './card/usePhoneValidity';
export { HeaderProfileView } from './HeaderProfileView';
export { RoomParticipant } from './status/RoomParticipant';
export { UserCard } from './status/UserCard';
export { useUserMood } from './status/useUserMood';
export { useUserStatus } from './status/useUserStatus';
