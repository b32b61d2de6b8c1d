import clsx from 'clsx';
import { Icon } from '../icons';
import styles from './CallButton.module.css';
import { IconButton, type IconButtonProps } from './IconButton';

export enum CALL_BUTTON_STATE {
  START = 0,
  IN_PROGRESS = 1,
  END = 2,
}

/** Shows no text: give it an `aria-label`. */
export function StartCallButton({ className, disabled, ...rest }: Omit<IconButtonProps, 'children'>) {
  const classes = clsx(styles.callButton, styles.start, disabled && styles.disabled, className);
  return (
    <IconButton {...rest} className={classes} disabled={disabled}>
      <Icon.CallStart />
    </IconButton>
  );
}

/** A call that runs or has ended is controlled from its own window. */
export function CallButton({ state, ...rest }: Omit<IconButtonProps, 'children'> & { state?: CALL_BUTTON_STATE }) {
  if (state === CALL_BUTTON_STATE.IN_PROGRESS) return <CallButton.InProgress />;
  if (state === CALL_BUTTON_STATE.END) return <CallButton.End />;
  return <CallButton.Start {...rest} />;
}

CallButton.Start = StartCallButton;
CallButton.InProgress = () => null;
CallButton.End = () => null;
