import clsx from 'clsx';
import type { ComponentProps } from 'react';
import styles from './buttons.module.css';

export type ButtonWrapperProps = ComponentProps<'button'>;

/**
 * A button without a look. It never takes the native disabled state, which would drop the focus
 * the moment a button disables itself ("previous" on reaching the first page).
 */
export function ButtonWrapper({ disabled, className, onClick, tabIndex, ...rest }: ButtonWrapperProps) {
  return (
    <button
      type="button"
      {...rest}
      className={clsx(styles.wrapper, disabled && styles.disabled, className)}
      aria-disabled={disabled || undefined}
      tabIndex={disabled ? -1 : tabIndex}
      onClick={disabled ? (event) => event.preventDefault() : onClick}
    />
  );
}

export function ButtonWrapperRaw(props: Omit<ButtonWrapperProps, 'ref'>) {
  return <ButtonWrapper {...props} />;
}
