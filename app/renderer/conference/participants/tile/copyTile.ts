import { participantsTexts } from '../participantsTexts';
import conferenceParticipantTileTemplate from './conferenceParticipantTileTemplate.hbs';

let pattern: HTMLTemplateElement | undefined;

/** What all tiles have in common. Measured: copying it takes a fraction of drawing and parsing it for each. */
export function copyTile(): Node {
  if (!pattern) {
    const { t } = participantsTexts();
    const text = { microIsOff: t('micro-is-off'), participantMenu: t('participant-menu') };
    pattern = document.createElement('template');
    pattern.innerHTML = conferenceParticipantTileTemplate({ text });
  }
  return document.importNode(pattern.content, true);
}
