/*
 * Draws the icons for people and their roles: admins, speakers, participants and raised hands. The
 * crossed icons are built from the same path as the plain ones, so each pair stays alike.
 */
import { HAND, PAIR, PERSON, SHIELD } from '../../../../ui/icon/glyphs';
import { crossed, drawIcon, drawVariants, line, solid } from './drawIcon';
import { ICON_TYPE } from './IconWrapper';

/**
 * Kept as path data, not as a finished shape, and turned into lines by both the plain and the
 * crossed icon.
 */
const LECTERN = 'M9.5 6a2.5 2.5 0 1 0 5 0 2.5 2.5 0 1 0-5 0M7.5 13.5a4.7 4.7 0 0 1 9 0M4.5 13.5h15M7 13.5l1 7h8l1-7';
const PERSON_WITH_CLOCK =
  'M6.5 7.5a3.5 3.5 0 1 0 7 0 3.5 3.5 0 1 0-7 0M3.5 20a6 6 0 0 1 6-6h.5M13 17a4 4 0 1 0 8 0 4 4 0 1 0-8 0M17 15.2V17l1.2 1';

/**
 * The filled shield leaves out the tick, which would be drawn in the same colour and vanish in it.
 */
export const AdminIcon = drawVariants('ui-kit-icon__admin', ICON_TYPE.OUTLINED, {
  [ICON_TYPE.OUTLINED]: line(`${SHIELD}M9.2 12l2 2 3.6-4`),
  [ICON_TYPE.FILLED]: solid(SHIELD),
});
export const AdminCrossedIcon = drawIcon(undefined, crossed(line(SHIELD)));
export const HandIcon = drawIcon('ui-kit-icon__hand', line(HAND));
export const HandCrossedIcon = drawIcon(undefined, crossed(line(HAND)));
/**
 * `solid` adds a fill but the pen still strokes the edge, so the crown reaches 0.75 beyond its
 * path on each side.
 */
export const CrownIcon = drawIcon('ui-kit-icon__crown-icon', solid('M4 8l4.5 3.5L12 5.5l3.5 6L20 8l-1.5 9.5h-13z'));
export const ParticipantIcon = drawIcon('ui-kit-icon__participant-icon', line(PERSON));
export const ParticipantsIcon = drawIcon('ui-kit-icon__participants-icon', line(PAIR));
export const SpeakerIcon = drawIcon('ui-kit-icon__speaker', line(LECTERN));
export const SpeakerCrossedIcon = drawIcon(undefined, crossed(line(LECTERN)));
export const TempSpeakerIcon = drawIcon('ui-kit-icon__temp-speaker', line(PERSON_WITH_CLOCK));
export const TempSpeakerCrossedIcon = drawIcon('ui-kit-icon__temp-speaker-crossed', crossed(line(PERSON_WITH_CLOCK)));
