/*
 * Draws the kit's text button, turning its style props into class names. While loading, a loader
 * takes the place of the icon and the button is natively disabled.
 */
import clsx from 'clsx';
import type { ComponentProps, ReactNode } from 'react';
import { Icon } from '../icons';
import './basics.css';

/**
 * The values become endings of class names: a small secondary button carries
 * `ui-kit-btn--secondary` and `ui-kit-btn--small`, so the stylesheet must follow any change here.
 */
export enum BUTTON_TYPES {
  PRIMARY = 'primary',
  SECONDARY = 'secondary',
  TERTIARY = 'tertiary',
}

export enum BUTTON_SIZES {
  SMALL = 'small',
  MEDIUM = 'medium',
  LARGE = 'large',
}

export enum BUTTON_ICON_POSITIONS {
  START = 'start',
  END = 'end',
}

interface ButtonProps extends ComponentProps<'button'> {
  icon?: ReactNode | (() => ReactNode);
  iconPosition?: BUTTON_ICON_POSITIONS;
  btnType?: BUTTON_TYPES;
  size?: BUTTON_SIZES;
  isLoading?: boolean;
  isStretch?: boolean;
  dataTestId?: string;
}

/**
 * The type, test id and busy mark stand before the spread, so a caller may replace them, with
 * `type="submit"` for instance. The disabled state and the classes stand after it and hold.
 */
export function Button({
  children,
  icon,
  iconPosition = BUTTON_ICON_POSITIONS.START,
  btnType = BUTTON_TYPES.PRIMARY,
  size = BUTTON_SIZES.MEDIUM,
  disabled = false,
  isLoading = false,
  isStretch = false,
  dataTestId,
  className,
  ...rest
}: ButtonProps) {
  // A function is called on each render, even while loading, when its result is not shown.
  const ownIcon = typeof icon === 'function' ? icon() : icon;
  return (
    <button
      type="button"
      data-testid={dataTestId}
      aria-busy={isLoading || undefined}
      {...rest}
      disabled={disabled || isLoading}
      className={clsx(
        `ui-button ui-button--${btnType} ui-button--${size}`,
        `ui-kit-btn ui-kit-btn--${btnType} ui-kit-btn--${size}`,
        icon && `ui-kit-btn--icon-${iconPosition}`,
        isStretch && 'ui-kit-btn--stretch',
        className,
      )}
    >
      {isLoading ? <Icon.Loader /> : ownIcon}
      {children}
    </button>
  );
}
