import { copiesOf } from '../../../components/view';
import { participantsTexts } from '../participantsTexts';
import conferenceParticipantTileTemplate from './conferenceParticipantTileTemplate.hbs';

export const copyTile = copiesOf(() => {
  const { t } = participantsTexts();
  return conferenceParticipantTileTemplate({
    text: { microIsOff: t('micro-is-off'), participantMenu: t('participant-menu') },
  });
});
