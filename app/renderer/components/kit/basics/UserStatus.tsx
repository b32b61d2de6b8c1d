import clsx from 'clsx';
import type { ComponentProps } from 'react';
import './basics.css';

/** The kinds of presence badge. The role bits of a room's members have a table of the same name. */
export enum USER_STATUS {
  DND = 'dnd',
  CUSTOM = 'custom',
  ONLINE = 'online',
}

export function UserStatus({
  userStatusType,
  className,
  ...rest
}: ComponentProps<'span'> & { userStatusType: USER_STATUS }) {
  return (
    <span
      data-testid="user-status"
      {...rest}
      className={clsx('ui-kit-user-status', `ui-kit-user-status--${userStatusType}`, className)}
    />
  );
}
