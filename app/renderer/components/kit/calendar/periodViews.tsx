/*
 * Draws the month and year views as grids of the same cell. Picking a year opens the months, and
 * picking a month opens the days, so the two views lead back to the day view step by step. Each
 * pick first sets the shown date through the calendar context and then changes the mode.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { TYPOGRAPHY_TYPE, Typography } from '../basics';
import { useCalendar } from './CalendarProvider';
import { isMonthWithinLimits, yearsOfPage } from './calendarPages';
import { calendarTexts } from './calendarTexts';
import { walkCells } from './cellKeys';
import styles from './cells.module.css';
import { CALENDAR_MONTH, CALENDAR_VIEW_MODE } from './constants';

/**
 * The up and down arrows move by this many cells, so it has to agree with the grid's layout.
 */
const COLUMNS = 3;

interface PeriodCellProps {
  className?: string;
  /**
   * Gives the cell the tab stop. It marks the month or year on show, which need not be the
   * selected one.
   */
  isShown: boolean;
  isSelected: boolean;
  /**
   * Marks today's month or year. A selected cell takes the selected style instead, but
   * aria-current stays.
   */
  isCurrent: boolean;
  isDisabled?: boolean;
  onPick(): void;
  children: ReactNode;
}

function PeriodCell({ className, isShown, isSelected, isCurrent, isDisabled, onPick, children }: PeriodCellProps) {
  return (
    <button
      type="button"
      disabled={isDisabled}
      tabIndex={isShown ? 0 : -1}
      aria-pressed={isSelected}
      aria-current={isCurrent || undefined}
      className={clsx(
        className,
        isSelected ? styles.selected : isCurrent && styles.current,
        isDisabled && styles.disabled,
      )}
      onClick={onPick}
      onKeyDown={(event) => walkCells(event, COLUMNS)}
    >
      <Typography component="span" typographyType={TYPOGRAPHY_TYPE.BODY_14}>
        {children}
      </Typography>
    </button>
  );
}

export function CalendarMonthView() {
  const { t } = calendarTexts();
  const calendar = useCalendar();
  // Without a selection, selectedYear and selectedMonth fall back to the shown date, so they mean
  // something only together with hasSelectedMonth.
  const { currentYear: year, hasSelectedMonth, selectedYear, selectedMonth } = calendar;
  const today = new Date();
  return (
    <section className={styles.periods}>
      {CALENDAR_MONTH.map((key, month) => (
        <PeriodCell
          key={key}
          className={styles.month}
          isShown={month === calendar.currentMonth}
          isSelected={hasSelectedMonth && year === selectedYear && month === selectedMonth}
          isCurrent={year === today.getFullYear() && month === today.getMonth()}
          isDisabled={!isMonthWithinLimits(year, month, calendar)}
          onPick={() => {
            // React batches both updates, so the day view appears with the picked month already in
            // place.
            calendar.handleMonthSelect(month);
            calendar.changeViewMode(CALENDAR_VIEW_MODE.DAY);
          }}
        >
          {t(key)}
        </PeriodCell>
      ))}
    </section>
  );
}

/**
 * These cells need no isDisabled, because yearsOfPage returns only years within the limits.
 */
export function CalendarYearView() {
  const calendar = useCalendar();
  const { currentYear, hasSelectedYear, selectedYear } = calendar;
  return (
    <section className={styles.periods}>
      {yearsOfPage(currentYear, calendar).map((year) => (
        <PeriodCell
          key={year}
          className={styles.year}
          isShown={year === currentYear}
          isSelected={hasSelectedYear && year === selectedYear}
          isCurrent={year === new Date().getFullYear()}
          onPick={() => {
            // Only the year changes here: the shown month is kept, unless the limits push the date
            // elsewhere.
            calendar.handleYearSelect(year);
            calendar.changeViewMode(CALENDAR_VIEW_MODE.MONTH);
          }}
        >
          {year}
        </PeriodCell>
      ))}
    </section>
  );
}
