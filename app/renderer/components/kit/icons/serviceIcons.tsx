/*
 * Draws the icons of the services, such as mail, calendar and tasks, as lines in the kit's pen.
 * None has a class of its own, so a stylesheet can tell them apart just by what the caller passes.
 */
import { BUBBLE } from '../../../../ui/icon/glyphs';
import { drawIcon, line } from './drawIcon';

export const MailServiceIcon = drawIcon(
  undefined,
  line('M5.5 5.5h13a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2v-9a2 2 0 0 1 2-2zM4 7.5l8 5.5 8-5.5'),
);
/**
 * The outline is the same as that of `CalendarBlankIcon`, with three short marks added. A change
 * to the outline belongs in both.
 */
export const CalendarServiceIcon = drawIcon(
  undefined,
  line(
    'M6 5.5h12a2 2 0 0 1 2 2v10.5a2 2 0 0 1-2 2h-12a2 2 0 0 1-2-2v-10.5a2 2 0 0 1 2-2zM4 10h16M8.5 3.5V7M15.5 3.5V7M8 14h2M14 14h2M8 17h2',
  ),
);
/**
 * Two equal rows of a tick and a line, the second 9 units below the first.
 */
export const TasksServiceIcon = drawIcon(
  undefined,
  line('m4 7.5 1.7 1.7L9 5.5M12.5 7.5H20M4 16.5l1.7 1.7L9 14.5M12.5 16.5H20'),
);
export const PeopleServiceIcon = drawIcon(
  undefined,
  line(
    'M6.5 3.5h11a2 2 0 0 1 2 2v13a2 2 0 0 1-2 2h-11a2 2 0 0 1-2-2v-13a2 2 0 0 1 2-2zM9.75 10a2.25 2.25 0 1 0 4.5 0 2.25 2.25 0 1 0-4.5 0M8.5 17a3.7 3.7 0 0 1 7 0',
  ),
);
/**
 * Both pages are drawn in one go and end at the top of the fold, from where `v12.5` draws the
 * spine down to 19.5.
 */
export const PagesServiceIcon = drawIcon(
  undefined,
  line('M12 7c-2-1.7-5-2-8.5-1.5V18c3.5-.5 6.5-.2 8.5 1.5 2-1.7 5-2 8.5-1.5V5.5C17 5 14 5.3 12 7v12.5'),
);
/**
 * The strokes of `h.5` are bullets: with the pen's round ends each comes out 2 long and 1.5 high.
 */
export const FormsServiceIcon = drawIcon(
  undefined,
  line(
    'M6.5 3.5h11a2 2 0 0 1 2 2v13a2 2 0 0 1-2 2h-11a2 2 0 0 1-2-2v-13a2 2 0 0 1 2-2zM8 8.5h.5M11.5 8.5H16M8 12h.5M11.5 12H16M8 15.5h.5M11.5 15.5H16',
  ),
);
export const OmbraServiceIcon = drawIcon(
  undefined,
  line('M7.5 18.5a4.5 4.5 0 0 1-.7-8.9 5.5 5.5 0 0 1 10.7 1 4 4 0 0 1-.5 7.9z'),
);
export const PintelServiceIcon = drawIcon(
  undefined,
  line(
    'M5.5 4h4a2 2 0 0 1 2 2v2.5a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2v-2.5a2 2 0 0 1 2-2zM13.5 16.5a3.5 3.5 0 1 0 7 0 3.5 3.5 0 1 0-7 0M7.5 10.5v4a2 2 0 0 0 2 2h4M11.5 7.2H15a2 2 0 0 1 2 2V13',
  ),
);
export const CordoServiceIcon = drawIcon(undefined, line(`${BUBBLE}M8.5 9h7M8.5 12.5H13`));
/**
 * Four equal squares of 6.5 units, at 4 to 10.5 and 13.5 to 20 each way, with a gap of 3 between
 * them.
 */
export const NoopServiceIcon = drawIcon(
  undefined,
  line(
    'M6 4h2.5a2 2 0 0 1 2 2v2.5a2 2 0 0 1-2 2h-2.5a2 2 0 0 1-2-2v-2.5a2 2 0 0 1 2-2zM15.5 4h2.5a2 2 0 0 1 2 2v2.5a2 2 0 0 1-2 2h-2.5a2 2 0 0 1-2-2v-2.5a2 2 0 0 1 2-2zM6 13.5h2.5a2 2 0 0 1 2 2v2.5a2 2 0 0 1-2 2h-2.5a2 2 0 0 1-2-2v-2.5a2 2 0 0 1 2-2zM15.5 13.5h2.5a2 2 0 0 1 2 2v2.5a2 2 0 0 1-2 2h-2.5a2 2 0 0 1-2-2v-2.5a2 2 0 0 1 2-2z',
  ),
);
