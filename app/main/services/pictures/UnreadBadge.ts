import { BadgePosition } from '../../../shared/records/badges';

interface UnreadBadgeProps {
  count: string;
  badgeScale: number;
  position: BadgePosition;
  iconSize: number;
}

/** How much of the free room lies left of the badge, and above it. */
const ROOM_BEFORE: Record<BadgePosition, [left: number, above: number]> = {
  [BadgePosition.LeftTop]: [0, 0],
  [BadgePosition.RightTop]: [1, 0],
  [BadgePosition.LeftBottom]: [0, 1],
  [BadgePosition.RightBottom]: [1, 1],
  [BadgePosition.Center]: [0.5, 0.5],
};

export function badgeGeometry({ badgeScale, position, iconSize }: Omit<UnreadBadgeProps, 'count'>) {
  const textSize = iconSize * badgeScale * 0.55;
  const width = iconSize * badgeScale;
  const height = badgeScale === 1 ? iconSize : textSize + 2 * 0.025 * iconSize;
  const [left, above] = ROOM_BEFORE[position] ?? ROOM_BEFORE[BadgePosition.RightTop];
  return {
    x: (iconSize - width) * left,
    y: (iconSize - height) * above,
    width,
    height,
    fontSize: Math.min(textSize, 0.85 * height),
  };
}

export function UnreadBadge({ count, ...placing }: UnreadBadgeProps): string {
  const { x, y, width, height, fontSize } = badgeGeometry(placing);
  const text = count.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  // Nothing lies outside, and cutting that off would take as long as all the drawing.
  return `<svg width="${placing.iconSize}" height="${placing.iconSize}" overflow="visible">
    <rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${height / 2}" ry="${height / 2}" fill="#FF3B30"/>
    <text x="${x + width / 2}" y="${y + height / 2 + 0.12 * fontSize}" text-anchor="middle" dominant-baseline="middle"
      fill="#FFFFFF" font-family="Roboto, sans-serif" font-size="${fontSize}px" font-weight="700">${text}</text>
  </svg>`;
}
