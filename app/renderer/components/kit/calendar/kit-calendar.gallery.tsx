/*
 * Shows the calendar's main states side by side as a gallery page. Where a value is given it stays
 * fixed, so pressing a day there does not change the selection.
 */
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { Row } from '../samples';
import { CALENDAR_SELECTION_MODE, CALENDAR_VIEW_MODE, Calendar } from '.';

/**
 * Months count from 0, so this is 21 March to 3 April 2024.
 */
const period = { start: new Date(2024, 2, 21), end: new Date(2024, 3, 3) };

export default {
  states: {
    'Today, a range, months within limits, years': () => (
      <Row columnGap={48}>
        <Calendar maxDate={new Date()} />
        <Calendar selectionMode={CALENDAR_SELECTION_MODE.RANGE} value={period} minDate={new Date(2024, 2, 5)} />
        <Calendar viewMode={CALENDAR_VIEW_MODE.MONTH} value={period} maxDate={new Date(2024, 8, 15)} />
        <Calendar viewMode={CALENDAR_VIEW_MODE.YEAR} value={period} />
      </Row>
    ),
  },
} satisfies GalleryPage;
