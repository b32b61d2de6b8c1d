/*
 * Shows one number of the date as a spin button and turns key presses into new values. The value
 * belongs to the parent; the one thing remembered here is whether the next digit starts a new
 * number or extends the current one. typeDigit and stepPart work out the result, and the callbacks
 * ask the parent to move the focus.
 */
import clsx from 'clsx';
import { type HTMLAttributes, type KeyboardEvent, type Ref, useRef } from 'react';
import { Typography } from '../basics';
import styles from './DateField.module.css';
import { type PartRange, stepPart, typeDigit } from './partKeys';

interface DatePartProps extends PartRange, Omit<HTMLAttributes<HTMLElement>, 'onChange'> {
  ref?: Ref<HTMLElement>;
  value: number | null;
  placeholder: string;
  /** Shown after the part. */
  separator?: string;
  disabled?: boolean;
  readOnly?: boolean;
  onChange(value: number | null): void;
  onComplete?(): void;
  onLeft?(): void;
  onRight?(): void;
}

export function DatePart({
  value,
  min,
  max,
  initialValue,
  length,
  placeholder,
  separator,
  disabled,
  readOnly,
  onChange,
  onComplete,
  onLeft,
  onRight,
  onFocus,
  className,
  ...rest
}: DatePartProps) {
  // A ref is enough, as nothing on the screen depends on it.
  const nextDigitReplaces = useRef(true);
  const range = { min, max, initialValue, length };
  // Day 5 is shown as "05"; without a value this is undefined and the placeholder takes its place.
  const digits = value?.toString().padStart(length, '0');

  function enterDigit(digit: string) {
    const typed = typeDigit(nextDigitReplaces.current ? null : value, digit, range);
    // Matters most in the last part: there is no next one to move to, so after a full year another
    // digit begins a new year.
    nextDigitReplaces.current = typed.isComplete;
    // The value is reported before the focus moves on. For a day, 4 is complete at once, while 1
    // waits for a second digit.
    onChange(typed.value);
    if (typed.isComplete) onComplete?.();
  }

  const keyActions: Record<string, () => void> = {
    ArrowUp: () => onChange(stepPart(value, 1, range)),
    ArrowDown: () => onChange(stepPart(value, -1, range)),
    ArrowLeft: () => onLeft?.(),
    ArrowRight: () => onRight?.(),
    Backspace: () => onChange(null),
  };

  /** "1." is a whole day: without this, the 1 of the month would make it the 11th. */
  const endNumber = () => nextDigitReplaces.current || onComplete?.();

  function handleKeyDown(event: KeyboardEvent) {
    const { key } = event;
    const action = /^\d$/.test(key) ? () => enterDigit(key) : /^[.,/-]$/.test(key) ? endNumber : keyActions[key];
    // Other keys, such as Tab, keep their normal effect. A read-only part ignores the arrows too.
    if (!action || readOnly || disabled) return;
    event.preventDefault();
    event.stopPropagation();
    action();
  }

  return (
    <div className={clsx(styles.partRoot, disabled && styles.disabled, className)}>
      <Typography
        role="spinbutton"
        {...rest}
        tabIndex={disabled ? -1 : 0}
        className={clsx(styles.part, !digits && styles.placeholder)}
        aria-valuenow={value ?? undefined}
        aria-valuetext={digits}
        aria-valuemin={min}
        aria-valuemax={max}
        aria-disabled={disabled}
        aria-readonly={readOnly}
        onKeyDown={handleKeyDown}
        onMouseDown={(event) => event.stopPropagation()}
        onFocus={(event) => {
          // On entering a part the first digit replaces what is there: with 15 shown, typing 0 and
          // 5 gives 05.
          nextDigitReplaces.current = true;
          onFocus?.(event);
        }}
      >
        {digits ?? placeholder}
      </Typography>
      {separator && (
        <Typography aria-hidden="true" className={clsx(!digits && styles.placeholder)}>
          {separator}
        </Typography>
      )}
    </div>
  );
}
