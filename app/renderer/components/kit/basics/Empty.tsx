/*
 * Shows a placeholder made of an optional icon and a description, whose span is drawn even without
 * a text.
 */
import clsx from 'clsx';
import type { ComponentProps, ReactNode } from 'react';
import './basics.css';

interface EmptyProps extends ComponentProps<'div'> {
  description?: ReactNode;
  icon?: ReactNode;
}

export function Empty({ description, icon, className, ...rest }: EmptyProps) {
  return (
    <div {...rest} className={clsx('ui-kit-empty', className)}>
      {icon}
      <span className="ui-kit-empty__description">{description}</span>
    </div>
  );
}
