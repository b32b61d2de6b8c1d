/*
 * Lets a date be typed as separate day, month and year parts that look like one input.
 * useDateParts keeps the numbers and judges the date, each DatePart turns keys into a new number,
 * and this component orders the parts and moves the focus between them. A part reports its value
 * through changePart, and a finished part hands the focus to the next.
 */
import clsx from 'clsx';
import { type FocusEvent, type MouseEvent, type ReactNode, type Ref, useId, useRef } from 'react';
import { takeFocus } from '../../focus';
import { type DateLimits, DEFAULT_MAX_DATE, DEFAULT_MIN_DATE } from '../dates';
import { INPUT_TYPE, InputLabel, InputWrapper } from '../inputs';
import { kitTexts } from '../kitTexts';
import styles from './DateField.module.css';
import { DatePart } from './DatePart';
import { DATE_PART, type DatePartKind } from './dateParts';
import type { PartRange } from './partKeys';
import { type DateValueProps, useDateParts } from './useDateParts';

const DEFAULT_TEXTS = { dayPlaceholder: 'ДД', monthPlaceholder: 'ММ', yearPlaceholder: 'ГГГГ', dateSeparator: '.' };
const DEFAULT_ORDER = [DATE_PART.DAY, DATE_PART.MONTH, DATE_PART.YEAR];

export interface DateFieldProps extends DateValueProps, Partial<DateLimits> {
  ref?: Ref<HTMLDivElement>;
  id?: string;
  /**
   * The keys must follow the pattern of a part's name plus "Placeholder", since the lookup is
   * built from the part.
   */
  data?: typeof DEFAULT_TEXTS;
  labelText?: ReactNode;
  dateParts?: readonly DatePartKind[];
  disabled?: boolean;
  readOnly?: boolean;
  /** For the field as a whole: a move between its parts is not reported. */
  onFocus?: (event: FocusEvent) => void;
  onBlur?: (event: FocusEvent) => void;
  className?: string;
}

/**
 * The ranges do not depend on each other: day 31 can be entered whatever the month, and the whole
 * date is judged in useDateParts. The year has no initial value.
 */
const partRanges = ({ minDate, maxDate }: DateLimits): Record<DatePartKind, PartRange> => ({
  day: { min: 1, max: 31, initialValue: 1, length: 2 },
  month: { min: 1, max: 12, initialValue: 1, length: 2 },
  year: { min: minDate.getFullYear(), max: maxDate.getFullYear(), length: 4 },
});

/**
 * Focus events from the parts bubble up to the wrapper. relatedTarget is the element on the other
 * side of the move, so one inside the field means a move between parts. It is null when the focus
 * comes from or goes to nowhere, and that is reported.
 */
const atFieldEdge = (handler?: (event: FocusEvent) => void) => (event: FocusEvent) => {
  if (!event.currentTarget.contains(event.relatedTarget)) handler?.(event);
};

export function DateField({
  ref,
  id,
  data = DEFAULT_TEXTS,
  labelText,
  dateParts = DEFAULT_ORDER,
  minDate = DEFAULT_MIN_DATE,
  maxDate = DEFAULT_MAX_DATE,
  disabled = false,
  readOnly = false,
  onFocus,
  onBlur,
  className,
  ...valueProps
}: DateFieldProps) {
  const { t } = kitTexts();
  const ownId = useId();
  const labelId = `${id ?? ownId}-label`;
  const row = useRef<HTMLDivElement>(null);
  const { parts, changePart, hasError } = useDateParts(valueProps, { minDate, maxDate });
  const ranges = partRanges({ minDate, maxDate });

  // The parts are found in display order, which is the order of dateParts. An index before the
  // first or after the last finds undefined, so the callbacks need no check for the ends.
  const focusPart = (index: number) =>
    takeFocus(row.current?.querySelectorAll<HTMLElement>('[role="spinbutton"]')[index]);
  const focusFirstPart = (event: MouseEvent) => {
    // Without this, the browser's own handling of the press would move the focus away again. A
    // press on a part does not get here, because the part stops the event and takes the focus
    // itself.
    event.preventDefault();
    if (!disabled) focusPart(0);
  };

  return (
    <div className={clsx(styles.root, className)}>
      {labelText && (
        <InputLabel id={labelId} className={styles.label} disabled={disabled} onMouseDown={focusFirstPart}>
          {labelText}
        </InputLabel>
      )}
      <InputWrapper
        role="group"
        inputType={INPUT_TYPE.OUTLINED}
        {...{ ref, id, disabled, readOnly }}
        error={hasError}
        aria-labelledby={labelText ? labelId : undefined}
        aria-disabled={disabled}
        aria-readonly={readOnly}
        onMouseDown={focusFirstPart}
        onFocus={atFieldEdge(onFocus)}
        onBlur={atFieldEdge(onBlur)}
      >
        <div ref={row} className={styles.parts}>
          {dateParts.map((part, index) => (
            <DatePart
              key={part}
              {...ranges[part]}
              {...{ disabled, readOnly }}
              value={parts[part]}
              placeholder={data[`${part}Placeholder`]}
              separator={index < dateParts.length - 1 ? data.dateSeparator : undefined}
              aria-label={t(part)}
              aria-invalid={hasError}
              onChange={(number) => changePart(part, number)}
              onComplete={() => focusPart(index + 1)}
              onLeft={() => focusPart(index - 1)}
              onRight={() => focusPart(index + 1)}
            />
          ))}
        </div>
      </InputWrapper>
    </div>
  );
}
