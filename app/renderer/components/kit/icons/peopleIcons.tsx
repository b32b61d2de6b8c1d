import { crossed, drawIcon, drawVariants, line, solid } from './drawIcon';
import { ICON_TYPE } from './IconWrapper';

const SHIELD = 'M12 3.5 5 6v5.5c0 4.2 2.8 7.3 7 9 4.2-1.7 7-4.8 7-9V6z';
const HAND =
  'M7.5 13.5V6.5a1.5 1.5 0 0 1 3 0V11 4.5a1.5 1.5 0 0 1 3 0V11 5.5a1.5 1.5 0 0 1 3 0v6-3a1.5 1.5 0 0 1 3 0V15a6 6 0 0 1-6 6H12a6 6 0 0 1-4.9-2.5L3.8 14a1.5 1.5 0 0 1 2.3-1.9z';
const LECTERN = 'M9.5 6a2.5 2.5 0 1 0 5 0 2.5 2.5 0 1 0-5 0M7.5 13.5a4.7 4.7 0 0 1 9 0M4.5 13.5h15M7 13.5l1 7h8l1-7';
const PERSON_WITH_CLOCK =
  'M6.5 7.5a3.5 3.5 0 1 0 7 0 3.5 3.5 0 1 0-7 0M3.5 20a6 6 0 0 1 6-6h.5M13 17a4 4 0 1 0 8 0 4 4 0 1 0-8 0M17 15.2V17l1.2 1';

export const AdminIcon = drawVariants('ui-kit-icon__admin', ICON_TYPE.OUTLINED, {
  [ICON_TYPE.OUTLINED]: line(`${SHIELD}M9.2 12l2 2 3.6-4`),
  [ICON_TYPE.FILLED]: solid(SHIELD),
});
export const AdminCrossedIcon = drawIcon(undefined, crossed(line(SHIELD)));
export const HandIcon = drawIcon('ui-kit-icon__hand', line(HAND));
export const HandCrossedIcon = drawIcon(undefined, crossed(line(HAND)));
export const CrownIcon = drawIcon('ui-kit-icon__crown-icon', solid('M4 8l4.5 3.5L12 5.5l3.5 6L20 8l-1.5 9.5h-13z'));
export const ParticipantIcon = drawIcon(
  'ui-kit-icon__participant-icon',
  line('M8.25 8a3.75 3.75 0 1 0 7.5 0 3.75 3.75 0 1 0-7.5 0M5 20a5.5 5.5 0 0 1 5.5-5h3a5.5 5.5 0 0 1 5.5 5'),
);
export const ParticipantsIcon = drawIcon(
  'ui-kit-icon__participants-icon',
  line(
    'M5.75 8.5a3.25 3.25 0 1 0 6.5 0 3.25 3.25 0 1 0-6.5 0M3 19.5A4.8 4.8 0 0 1 7.8 15h2.4a4.8 4.8 0 0 1 4.8 4.5M15.5 5.5a3.2 3.2 0 0 1 0 6M17.5 15.2A4.8 4.8 0 0 1 21 19.5',
  ),
);
export const SpeakerIcon = drawIcon('ui-kit-icon__speaker', line(LECTERN));
export const SpeakerCrossedIcon = drawIcon(undefined, crossed(line(LECTERN)));
export const TempSpeakerIcon = drawIcon('ui-kit-icon__temp-speaker', line(PERSON_WITH_CLOCK));
export const TempSpeakerCrossedIcon = drawIcon('ui-kit-icon__temp-speaker-crossed', crossed(line(PERSON_WITH_CLOCK)));
