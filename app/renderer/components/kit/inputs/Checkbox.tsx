/*
 * Draws a checkbox with its label, controlled by `value` or keeping its own state from
 * `defaultValue`.
 */
import clsx from 'clsx';
import type { ComponentProps, ReactNode } from 'react';
import { useControlledState } from '../../islands/useControlledState';
import styles from './fields.module.css';

/**
 * The label's own `onChange` and `defaultValue` are left out because here they deal in booleans,
 * not events or strings.
 */
interface CheckboxProps extends Omit<ComponentProps<'label'>, 'onChange' | 'defaultValue'> {
  value?: boolean;
  defaultValue?: boolean;
  onChange?: (isChecked: boolean) => void;
  label?: ReactNode;
  disabled?: boolean;
}

export function Checkbox({
  value,
  defaultValue = false,
  onChange,
  label,
  disabled,
  className,
  ...rest
}: CheckboxProps) {
  const [isChecked, setChecked] = useControlledState(value, defaultValue, onChange);
  // The label encloses the input, so a click on the text toggles it without an id.
  return (
    <label {...rest} className={clsx(styles.checkbox, className)}>
      <input
        type="checkbox"
        className="ui-check"
        checked={isChecked}
        disabled={disabled}
        onChange={(event) => setChecked(event.target.checked)}
      />
      {label}
    </label>
  );
}
