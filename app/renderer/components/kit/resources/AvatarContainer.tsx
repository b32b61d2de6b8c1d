import { useState } from 'react';
import defaultAvatar from '../../../../../assets/images/default-avatar.svg';
import { config } from '../../../core/config';
import { Avatar, type AvatarProps } from '../basics';

function avatarAddress(src: string): string {
  return config.APIHost + (src.startsWith('/') ? src : `/api/v2/avatar/${encodeURIComponent(src)}`);
}

/** `src` is a picture's stored name, or a path on the server. Without one, or when it fails, the default avatar shows. */
export function AvatarContainer({ src, ...rest }: Omit<AvatarProps, 'src' | 'onError'> & { src?: string | null }) {
  const [failedSrc, setFailedSrc] = useState<string | null>();
  const address = src && src !== failedSrc ? avatarAddress(src) : defaultAvatar;
  return <Avatar {...rest} src={address} onError={() => setFailedSrc(src)} />;
}
