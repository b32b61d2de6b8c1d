import clsx from 'clsx';
import { createContext, useContext } from 'react';

interface ButtonGroupValue {
  color?: string;
  size?: string | number;
  className?: string;
  isStretch?: boolean;
  iconSize?: string | number;
}

export const ButtonGroupContext = createContext<ButtonGroupValue>({});

/** Completes a button's props from the group around it; the button's own values win. */
export function useNestedProps<Props extends { className?: string }>(props: Props): Props {
  const { color, size, className, isStretch, iconSize } = useContext(ButtonGroupContext);
  return { color, size, isStretch, iconSize, ...props, className: clsx(props.className, className) };
}
