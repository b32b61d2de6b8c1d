/*
 * Draws a separator line, horizontal by default, with its layout variants as classes from the
 * style module.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';
import styles from './Divider.module.css';

export enum DIVIDER_POSITION {
  HORIZONTAL = 'horizontal',
  VERTICAL = 'vertical',
}

interface DividerProps extends ComponentProps<'hr'> {
  position?: DIVIDER_POSITION;
  flexible?: boolean;
  absolutePosition?: boolean;
}

/**
 * The role is only a default: a line that is mere decoration can be given `role="presentation"`.
 */
export function Divider({
  role = 'separator',
  position = DIVIDER_POSITION.HORIZONTAL,
  flexible = false,
  absolutePosition = false,
  className,
  ...rest
}: DividerProps) {
  // Only a vertical line states its orientation, because ARIA takes a separator to be horizontal
  // by default.
  const isVertical = position === DIVIDER_POSITION.VERTICAL;
  return (
    <hr
      role={role}
      aria-orientation={isVertical ? 'vertical' : undefined}
      {...rest}
      className={clsx(
        styles.root,
        isVertical && styles.vertical,
        flexible && styles.flexible,
        absolutePosition && styles.absolutePosition,
        className,
      )}
    />
  );
}
