import { useState } from 'react';
import defaultAvatar from '../../../../../assets/images/default-avatar.svg';
import { config } from '../../../core/config';
import { Avatar, type AvatarProps } from '../basics';

function avatarAddress(src: string): string {
  if (src.startsWith('/')) return config.APIHost + src;
  const [, kind = 'user', name = src] = /^(user|room)\/(.+)$/.exec(src) ?? [];
  return `${config.APIHost}/api/v2/avatar/${kind}/${encodeURIComponent(name)}`;
}

/**
 * `src` is the stored name of a person's picture, "room/" and that of a room's, or a whole path on the server.
 * Without one, or when it fails to load, the default avatar shows.
 */
export function AvatarContainer({ src, ...rest }: Omit<AvatarProps, 'src' | 'onError'> & { src?: string | null }) {
  const [failedSrc, setFailedSrc] = useState<string | null>();
  const address = src && src !== failedSrc ? avatarAddress(src) : defaultAvatar;
  return <Avatar {...rest} src={address} onError={() => setFailedSrc(src)} />;
}
