/*
 * Draws a button for an icon alone, on top of a wrapper that keeps disabled buttons focusable.
 */
import clsx from 'clsx';
import { useNestedProps } from '../../islands/useNestedProps';
import { Icon } from '../icons';
import { ButtonWrapper, type ButtonWrapperProps } from './ButtonWrapper';
import styles from './buttons.module.css';

export interface IconButtonProps extends ButtonWrapperProps {
  isLoading?: boolean;
  isStretch?: boolean;
  /**
   * Sets the font size of the button: 18 becomes 18px, unless `style` brings its own `fontSize`.
   */
  iconSize?: number | string;
}

/** Shows no text: give it an `aria-label`. */
export function IconButton(props: IconButtonProps) {
  // The group's values are merged in before anything is read. Loading only marks the button busy,
  // so a click still reaches `onClick`.
  const { children, isLoading, isStretch, iconSize, className, style, ...rest } = useNestedProps(props);
  return (
    <ButtonWrapper
      aria-busy={isLoading || undefined}
      {...rest}
      className={clsx('ui-icon-button', styles.button, isStretch && styles.stretch, className)}
      style={{ fontSize: iconSize, ...style }}
    >
      {isLoading ? <Icon.Loader /> : children}
    </ButtonWrapper>
  );
}
