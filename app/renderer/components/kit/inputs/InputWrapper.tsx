/*
 * Draws the frame around an input, with optional slots before and after it. It holds no state: the
 * caller says whether the frame looks focused, wrong or disabled, and each flag just adds a class.
 */
import clsx from 'clsx';
import type { ComponentProps, ReactNode } from 'react';
import styles from './InputWrapper.module.css';

/**
 * The values double as class names in the stylesheet module, so a new type needs a class of the
 * same name there.
 */
export enum INPUT_TYPE {
  DEFAULT = 'default',
  OUTLINED = 'outlined',
}

export interface FrameProps {
  start?: ReactNode;
  end?: ReactNode;
  /** Shows the focused look although the focus is elsewhere. */
  focused?: boolean;
  error?: boolean;
  disabled?: boolean;
  readOnly?: boolean;
  inputType?: INPUT_TYPE;
}

export function InputWrapper({
  start,
  end,
  focused = false,
  error = false,
  disabled = false,
  inputType = INPUT_TYPE.DEFAULT,
  className,
  children,
  ...rest
}: FrameProps & ComponentProps<'div'>) {
  return (
    <div
      {...rest}
      className={clsx(
        styles.wrapper,
        styles[inputType],
        focused && styles.focused,
        error && styles.error,
        disabled && styles.disabled,
        className,
      )}
    >
      {start && <div className={clsx(styles.icon, styles.start)}>{start}</div>}
      {children}
      {end && <div className={clsx(styles.icon, styles.end)}>{end}</div>}
    </div>
  );
}
