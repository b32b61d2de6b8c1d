import { participantsTexts } from '../participantsTexts';
import template from './conferenceCurrentParticipantTemplate.hbs';

/** Whom the main area shows: over their picture, or in its place. */
export function conferenceCurrentParticipantTemplate(participant: {
  layout?: string;
  isNotPrivate: boolean;
  name: string;
  audio: boolean;
  /** A path of `participantAvatar`. */
  avatar?: string;
}): string {
  return template({ ...participant, menuLabel: participantsTexts().t('participant-menu') });
}
