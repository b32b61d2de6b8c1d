import { NATIVE_ICON_SIZE } from '../../../shared/logo';
import type { BadgeStyle } from '../../../shared/records';
import { ApplicationIcon, type ApplicationIconProps } from './ApplicationIcon';
import { UnreadBadge } from './UnreadBadge';

interface ApplicationIconWithBadgeProps extends BadgeStyle, Pick<ApplicationIconProps, 'size' | 'scheme'> {
  /** Empty for no badge. */
  count: string;
}

export function ApplicationIconWithBadge({
  count,
  badgeSize,
  position,
  ...logo
}: ApplicationIconWithBadgeProps): string {
  if (!count) return ApplicationIcon(logo);
  return ApplicationIcon({
    ...logo,
    // A round badge of full size would leave the logo's corners sticking out.
    style: badgeSize >= 1 ? 'visibility: hidden' : undefined,
    children: UnreadBadge({ count, position, badgeScale: badgeSize, iconSize: NATIVE_ICON_SIZE }),
  });
}
