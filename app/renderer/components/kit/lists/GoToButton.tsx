/*
 * Renders an icon button for one of four directions, which also decides its accessible name.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';
import { ButtonWrapper } from '../basics';
import { GO_TO_DIRECTION, Icon } from '../icons';
import { kitTexts } from '../kitTexts';
import styles from './GoToButton.module.css';

const NAMES = {
  [GO_TO_DIRECTION.UP]: 'go-up',
  [GO_TO_DIRECTION.RIGHT]: 'go-to',
  [GO_TO_DIRECTION.DOWN]: 'go-down',
  [GO_TO_DIRECTION.LEFT]: 'back',
} as const;

/**
 * `rest` follows the default `aria-label`, so a caller can name the button differently, while
 * `className` is added to the button's own class.
 */
export function GoToButton({
  direction = GO_TO_DIRECTION.DOWN,
  className,
  ...rest
}: ComponentProps<'button'> & { direction?: GO_TO_DIRECTION }) {
  const { t } = kitTexts();
  return (
    <ButtonWrapper aria-label={t(NAMES[direction])} {...rest} className={clsx(styles.root, className)}>
      <Icon.GoTo direction={direction} />
    </ButtonWrapper>
  );
}
