import clsx from 'clsx';
import type { ComponentProps, KeyboardEvent } from 'react';
import { safeHref } from '../../../core/helpers/safeHref';
import './basics.css';

export enum LINK_TARGETS {
  SELF = '_self',
  BLANK = '_blank',
}

interface LinkProps extends ComponentProps<'a'> {
  disabled?: boolean;
  isDefaultColorWhite?: boolean;
  dataId?: string;
}

/** The page's own routes, paths and object addresses pass as they are; all else must be a safe outside address. */
function allowedAddress(href: string): string | undefined {
  const isOwn = URL.canParse(href, location.href) && new URL(href, location.href).origin === location.origin;
  return isOwn ? href : (safeHref(href) ?? undefined);
}

export function Link({
  href,
  target = LINK_TARGETS.SELF,
  disabled = false,
  isDefaultColorWhite,
  dataId,
  className,
  onKeyDown,
  ...rest
}: LinkProps) {
  const address = href && !disabled ? allowedAddress(href) : undefined;

  // The engine presses only anchors that have an address.
  const handleKeyDown = (event: KeyboardEvent<HTMLAnchorElement>) => {
    onKeyDown?.(event);
    if (event.key !== 'Enter' || address || disabled || event.defaultPrevented) return;
    // Otherwise this very press would also answer a confirmation that the click opens.
    event.stopPropagation();
    event.currentTarget.click();
  };

  return (
    <a
      data-id={dataId}
      href={address}
      role={address ? undefined : 'link'}
      target={target}
      rel={target === LINK_TARGETS.BLANK ? 'noopener noreferrer' : undefined}
      tabIndex={disabled ? -1 : 0}
      aria-disabled={disabled || undefined}
      {...rest}
      onKeyDown={handleKeyDown}
      className={clsx(
        'ui-kit-link',
        className,
        disabled && 'ui-kit-link--disable',
        isDefaultColorWhite && 'ui-kit-link--default-white',
      )}
    />
  );
}
