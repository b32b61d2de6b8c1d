/*
 * Draws a calendar as a provider that holds the state and, below it, a sheet with the header and
 * the body of the current view. The options enter through the provider and the sheet reads the
 * view mode back from context, so it cannot be rendered outside the provider.
 */
import { useLayoutEffect, useRef } from 'react';
import { takeFocus } from '../../focus';
import { DEFAULT_MAX_DATE, DEFAULT_MIN_DATE } from '../dates';
import { CalendarDayView } from './CalendarDayView';
import { CalendarHeader } from './CalendarHeader';
import { CalendarProvider, useCalendar } from './CalendarProvider';
import styles from './cells.module.css';
import { CALENDAR_SELECTION_MODE, CALENDAR_VIEW_MODE } from './constants';
import { CalendarMonthView, CalendarYearView } from './periodViews';
import type { CalendarOptions } from './useCalendarState';

interface CalendarProps extends Partial<Omit<CalendarOptions, 'initialViewMode'>> {
  /** The view that is shown first. */
  viewMode?: CALENDAR_VIEW_MODE;
}

const BODIES = {
  [CALENDAR_VIEW_MODE.DAY]: CalendarDayView,
  [CALENDAR_VIEW_MODE.MONTH]: CalendarMonthView,
  [CALENDAR_VIEW_MODE.YEAR]: CalendarYearView,
};

function CalendarSheet() {
  const { viewMode } = useCalendar();
  const sheet = useRef<HTMLElement>(null);
  // Keeps the mode of the previous run, so that the first mount does not count as a change and a
  // new calendar leaves the focus alone.
  const lastMode = useRef(viewMode);
  const Body = BODIES[viewMode] ?? CalendarDayView;

  // A picked month or year leaves the page with the focus on it: hand the focus on to the new view.
  useLayoutEffect(() => {
    // The browser falls back to the body element when the focused cell is removed. Focus that is
    // still elsewhere, such as on a header button, stays there.
    if (lastMode.current !== viewMode && document.activeElement === document.body) {
      takeFocus(sheet.current?.querySelector<HTMLElement>('[tabindex="0"]'));
    }
    lastMode.current = viewMode;
  }, [viewMode]);

  return (
    <section ref={sheet} className={styles.container}>
      <CalendarHeader />
      <Body />
    </section>
  );
}

export function Calendar({
  selectionMode = CALENDAR_SELECTION_MODE.SINGLE,
  viewMode = CALENDAR_VIEW_MODE.DAY,
  minDate = DEFAULT_MIN_DATE,
  maxDate = DEFAULT_MAX_DATE,
  value,
  onSelectDate,
}: CalendarProps) {
  // The mode only seeds the state, so changing the prop later does not switch the view.
  return (
    <CalendarProvider initialViewMode={viewMode} {...{ selectionMode, minDate, maxDate, value, onSelectDate }}>
      <CalendarSheet />
    </CalendarProvider>
  );
}
