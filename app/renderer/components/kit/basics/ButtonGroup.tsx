/*
 * Wraps buttons in one element with the role of a group and hands them common settings through a
 * context.
 */
import clsx from 'clsx';
import { type ComponentProps, type ElementType, useContext, useMemo } from 'react';
import { ButtonGroupContext } from '../../islands/useNestedProps';
import styles from './buttons.module.css';

interface ButtonGroupProps extends ComponentProps<'div'> {
  size?: number | string;
  iconSize?: number | string;
  isStretch?: boolean;
  buttonClassName?: string;
  component?: ElementType;
}

export const useButtonGroup = () => useContext(ButtonGroupContext);

/**
 * `color` and `size` are taken out of the rest, so they go to the context and not to the root
 * element. `className` is for the root, `buttonClassName` for the buttons.
 */
export function ButtonGroup({
  component: Root = 'div',
  size,
  iconSize,
  color,
  isStretch = false,
  buttonClassName,
  className,
  children,
  ...rest
}: ButtonGroupProps) {
  // Keeps the context value the same object while no setting changes, which spares the consumers a
  // needless render.
  const shared = useMemo(
    () => ({ size, iconSize, color, isStretch, className: buttonClassName }),
    [size, iconSize, color, isStretch, buttonClassName],
  );
  return (
    <Root role="group" {...rest} className={clsx(styles.group, className)}>
      <ButtonGroupContext value={shared}>{children}</ButtonGroupContext>
    </Root>
  );
}
