import { participantsTexts } from '../participantsTexts';
import template from './conferenceCurrentParticipantTemplate.hbs';

const MICRO_OFF_OPTIONS = { color: 'currentColor', size: { width: 16, height: 16 } };

/** Whom the main area shows: over their picture, or in its place. */
export function conferenceCurrentParticipantTemplate(participant: {
  layout?: string;
  isNotPrivate: boolean;
  name: string;
  audio: boolean;
  /** A path of `participantAvatar`. */
  avatar?: string;
}): string {
  const menuLabel = participantsTexts().t('participant-menu');
  return template({ ...participant, menuLabel, microOffOptions: MICRO_OFF_OPTIONS });
}
