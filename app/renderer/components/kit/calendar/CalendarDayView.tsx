/*
 * Draws the weekday names and the day buttons of the shown month. The page of days and the tests
 * for marking them come from hooks, while limits and clicks go through the calendar context. A
 * press calls handleDateClick, and the new selection comes back through the same context. The
 * arrow keys move by one cell or by a week, and Tab stops at a single day.
 */
import clsx from 'clsx';
import { useMemo } from 'react';
import { TYPOGRAPHY_TYPE, Typography } from '../basics';
import { useCalendar } from './CalendarProvider';
import { calendarTexts } from './calendarTexts';
import { walkCells } from './cellKeys';
import styles from './cells.module.css';
import { CALENDAR_WEEKDAY } from './constants';
import { useCalendarDays, useDateState } from './hooks';

export function CalendarDayView() {
  const { t, language } = calendarTexts();
  const calendar = useCalendar();
  const { currentDate, isDateInRange, handleDateClick } = calendar;
  const days = useCalendarDays(currentDate.getFullYear(), currentDate.getMonth());
  const { isToday, isSelected, isRangeStart, isRangeEnd, isInRange } = useDateState(calendar);
  // A formatter is costly to build, so one serves all cells until the language changes. It speaks
  // the full date where the cell shows a bare number.
  const spoken = useMemo(() => new Intl.DateTimeFormat(language, { dateStyle: 'long' }), [language]);

  // Days of the neighbouring months can still be clicked, but they never take the tab stop.
  const pickable = days.filter((day) => day.isCurrentMonth && isDateInRange(day.date)).map((day) => day.date);
  // On a page that holds a whole range this is its start, as the search runs in page order. The
  // cells compare it by identity, which works because it is one of the Date objects in `days`.
  // With nothing pickable it is undefined and no cell gets a tab stop.
  const tabStop = pickable.find(isSelected) ?? pickable.find(isToday) ?? pickable[0];

  return (
    <main className={styles.days}>
      {CALENDAR_WEEKDAY.map((key) => (
        <Typography key={key} typographyType={TYPOGRAPHY_TYPE.BODY_14_BOLD} className={styles.weekday}>
          {t(key)}
        </Typography>
      ))}
      {days.map(({ date, isCurrentMonth }) => (
        <button
          key={date.getTime()}
          type="button"
          disabled={!isDateInRange(date)}
          tabIndex={date === tabStop ? 0 : -1}
          aria-label={spoken.format(date)}
          aria-pressed={isSelected(date)}
          data-always-acts
          aria-current={isToday(date) ? 'date' : undefined}
          className={clsx(
            styles.day,
            !isCurrentMonth && styles.otherMonth,
            isToday(date) && styles.today,
            isSelected(date) && styles.selected,
            isRangeStart(date) && styles.rangeStart,
            isRangeEnd(date) && styles.rangeEnd,
            isInRange(date) && styles.inRange,
            !isDateInRange(date) && styles.disabled,
          )}
          onClick={() => handleDateClick(date)}
          onKeyDown={(event) => walkCells(event, CALENDAR_WEEKDAY.length)}
        >
          <Typography component="span" typographyType={TYPOGRAPHY_TYPE.BODY_14}>
            {date.getDate()}
          </Typography>
        </button>
      ))}
    </main>
  );
}
