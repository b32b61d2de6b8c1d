/*
 * Shows a loader until its image has loaded, and records the loaded address in a set shared by all
 * avatars, so a later mount with the same address starts without the loader.
 */
import clsx from 'clsx';
import { type ComponentProps, useState } from 'react';
import { Icon } from '../icons';
import './basics.css';

export enum AVATAR_SIZE {
  CHAT = 'chat',
  XS = 'xs',
  SM = 'sm',
  MD = 'md',
  LG = 'lg',
}

export interface AvatarProps extends ComponentProps<'div'> {
  /**
   * When it is missing or empty, the image has no address, no load event comes and the loader
   * stays.
   */
  src?: string;
  alt?: string;
  size?: AVATAR_SIZE;
}

/** The engine has these at hand. Their next avatar is built whole, not with a loader that must go again. */
const loadedBefore = new Set<string | undefined>();

export function Avatar({ src, alt = '', size = AVATAR_SIZE.MD, className, ...rest }: AvatarProps) {
  // The set is consulted only on mount; a later change of `src` keeps the state as it is.
  const [isLoaded, setLoaded] = useState(() => loadedBefore.has(src));
  const classes = clsx('ui-kit-avatar', `ui-kit-avatar--${size}`, className);
  return (
    <div {...rest} className={classes}>
      {!isLoaded && <Icon.Loader className="ui-kit-avatar__loader" />}
      <img
        src={src || undefined}
        alt={alt}
        draggable={false}
        className={clsx(classes, !isLoaded && 'ui-kit-avatar--hidden')}
        onLoad={() => {
          loadedBefore.add(src);
          setLoaded(true);
        }}
      />
    </div>
  );
}
