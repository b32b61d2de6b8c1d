/*
 * Draws the calendar's top bar: two buttons that open the month and year views, and the arrows
 * that turn the page. The arrows take their handlers from useCalendarNavigation, which picks the
 * step by view mode, so one pair of buttons turns months, years or blocks of years. Everything is
 * read from the calendar context, so the header must be below a CalendarProvider.
 */
import clsx from 'clsx';
import { ButtonGroup, IconButton } from '../basics';
import { CHEVRON_DIRECTION, Icon } from '../icons';
import { kitTexts } from '../kitTexts';
import styles from './CalendarHeader.module.css';
import { useCalendar } from './CalendarProvider';
import { calendarTexts } from './calendarTexts';
import { CALENDAR_MONTH, CALENDAR_VIEW_MODE } from './constants';
import { useCalendarNavigation } from './hooks';

export function CalendarNavigation() {
  const { t } = kitTexts();
  // The two checks are functions, called on each render with the state of that render. Reset has
  // no such check, because the state hook moves today's date to the nearest allowed one.
  const { handlePrev, handleNext, handleReset, isPrevDisabled, isNextDisabled } = useCalendarNavigation();
  return (
    <nav>
      <ButtonGroup>
        <IconButton aria-label={t('previous')} disabled={isPrevDisabled()} onClick={handlePrev}>
          <Icon.Chevron direction={CHEVRON_DIRECTION.LEFT} />
        </IconButton>
        <IconButton aria-label={t('today')} onClick={handleReset}>
          <Icon.Reload />
        </IconButton>
        <IconButton aria-label={t('next')} disabled={isNextDisabled()} onClick={handleNext}>
          <Icon.Chevron direction={CHEVRON_DIRECTION.RIGHT} />
        </IconButton>
      </ButtonGroup>
    </nav>
  );
}

export function CalendarHeader() {
  const { t } = calendarTexts();
  const { currentMonth, currentYear, viewMode, changeViewMode } = useCalendar();
  const monthKey = CALENDAR_MONTH[currentMonth];

  // Builds the props for a button that opens a view, with the look and aria-pressed tied to the
  // same comparison.
  const opensView = (mode: CALENDAR_VIEW_MODE, className?: string) => ({
    className: clsx(className, viewMode === mode && styles.activeMode),
    'aria-pressed': viewMode === mode,
    // Pressing the button of the open view does not close it. The month view goes back to the days
    // once a month is picked.
    onClick: () => changeViewMode(mode),
  });

  return (
    <header className={clsx(styles.root, 'typography-header-16-bold')}>
      <nav className={styles.yearSelector} aria-live="polite">
        <button type="button" {...opensView(CALENDAR_VIEW_MODE.MONTH, styles.month)}>
          {monthKey && t(monthKey)}
        </button>
        <button type="button" {...opensView(CALENDAR_VIEW_MODE.YEAR, styles.year)}>
          {currentYear}
        </button>
      </nav>
      <aside className={styles.monthSelector}>
        <CalendarNavigation />
      </aside>
    </header>
  );
}
