import { type KeyboardEvent, useState } from 'react';
import { createI18nModule, useRegionalDateField } from '../../../core/i18n';
import { BUTTON_TYPES, Button, Divider } from '../basics';
import { CALENDAR_SELECTION_MODE, Calendar, type DateRange } from '../calendar';
import { DateField } from '../date-field';
import { Modal } from '../frames';
import styles from './CalendarDateRangeModal.module.css';

const dateRangeTexts = createI18nModule({
  'search-range-modal-title': { ru: 'Выбор периода', en: 'Choose a period' },
  'search-range-modal-start-date': { ru: 'Дата начала', en: 'Start date' },
  'search-range-modal-end-date': { ru: 'Дата окончания', en: 'End date' },
  'search-range-modal-cancel': { ru: 'Отмена', en: 'Cancel' },
  'search-range-modal-apply': { ru: 'Применить', en: 'Apply' },
});

const EARLIEST = new Date(2000, 0, 1);
const LATEST = new Date(2100, 0, 1);

export interface DateRangeOptions {
  minDate?: Date;
  maxDate?: Date;
  initialStartDate?: Date | null;
  initialEndDate?: Date | null;
}

/** A day pressed in the calendar is its midnight; a typed day carries the time at which it was typed. */
export interface DateRangeResult {
  startDate: Date;
  endDate: Date;
}

interface DateRangeModalProps extends DateRangeOptions {
  isOpen: boolean;
  onApply(result: DateRangeResult): void;
  onClose(): void;
}

function useFieldLayout() {
  const {
    dateParts,
    separator,
    placeholders: { day, month, year },
  } = useRegionalDateField();
  return {
    dateParts,
    data: { dayPlaceholder: day, monthPlaceholder: month, yearPlaceholder: year, dateSeparator: separator },
  };
}

export function CalendarDateRangeModal({
  isOpen,
  minDate = EARLIEST,
  maxDate = LATEST,
  initialStartDate = null,
  initialEndDate = null,
  onApply,
  onClose,
}: DateRangeModalProps) {
  const { t } = dateRangeTexts();
  const layout = useFieldLayout();
  const [range, setRange] = useState<DateRange>({ start: initialStartDate, end: initialEndDate });
  const { start, end } = range;
  const changeEnd = (which: keyof DateRange) => (date: Date | null) =>
    setRange((other) => ({ ...other, [which]: date }));
  const apply = () => start && end && onApply({ startDate: start, endDate: end });
  /** In a field, or when the mouse has picked the days. Other buttons have an Enter of their own. */
  const applyByEnter = ({ key, target }: KeyboardEvent) => {
    if (key === 'Enter' && !(target as Element).closest('button')) apply();
  };

  return (
    <Modal
      isOpen={isOpen}
      onClose={onClose}
      onKeyDown={applyByEnter}
      className={styles.dialog}
      aria-label={t('search-range-modal-title')}
    >
      <Modal.Header className={styles.fields}>
        <DateField
          {...layout}
          labelText={t('search-range-modal-start-date')}
          value={start}
          maxDate={end ?? maxDate}
          onChange={changeEnd('start')}
        />
        <DateField
          {...layout}
          labelText={t('search-range-modal-end-date')}
          value={end}
          minDate={start ?? minDate}
          maxDate={maxDate}
          onChange={changeEnd('end')}
        />
      </Modal.Header>
      <Divider />
      <Modal.Body className={styles.calendar}>
        <Calendar
          selectionMode={CALENDAR_SELECTION_MODE.RANGE}
          minDate={minDate}
          maxDate={maxDate}
          value={range}
          onSelectDate={setRange}
        />
      </Modal.Body>
      <Divider />
      <Modal.Footer className={styles.footer}>
        <Button btnType={BUTTON_TYPES.SECONDARY} onClick={() => onClose()}>
          {t('search-range-modal-cancel')}
        </Button>
        <Button disabled={!start || !end} onClick={apply}>
          {t('search-range-modal-apply')}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}
