// biome-ignore-all lint/correctness/noComponentHookFactories: called once per component, when its module loads
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { type IconProps, IconWrapper } from './IconWrapper';

export enum CHEVRON_DIRECTION {
  UP = 270,
  /**
   * Zero is a real direction but falsy, so a check for a missing direction has to compare with
   * undefined.
   */
  RIGHT = 0,
  DOWN = 90,
  LEFT = 180,
}

/**
 * The same angles as for the chevron, yet TypeScript doesn't accept one enum for the other, which
 * is why `drawTurning` is generic.
 */
export enum GO_TO_DIRECTION {
  UP = 270,
  RIGHT = 0,
  DOWN = 90,
  LEFT = 180,
}

/** The shapes point right; the direction is the clockwise turn in degrees. */
function drawTurning<Direction extends number>(ownClass: string, viewBox: string, usual: Direction, shapes: ReactNode) {
  // The default applies to undefined alone, so a direction of 0 is kept. `color` is taken out of
  // the props because it goes into the style.
  return function KitIcon({ color, direction = usual, className, ...rest }: IconProps & { direction?: Direction }) {
    return (
      <IconWrapper
        className={clsx(ownClass, className)}
        svgProps={{ viewBox, fill: 'none' }}
        style={{ color, transform: `rotate(${direction}deg)` }}
        {...rest}
      >
        {shapes}
      </IconWrapper>
    );
  };
}

export const ChevronIcon = drawTurning<CHEVRON_DIRECTION>(
  'ui-kit-icon__chevron',
  '0 0 18 18',
  CHEVRON_DIRECTION.DOWN,
  <path d="M6.5 4a.7.7 0 0 1 1 0L12 8.5a.7.7 0 0 1 0 1L7.5 14a.7.7 0 0 1-1-1l4-4-4-4a.7.7 0 0 1 0-1z" />,
);

/**
 * The ring just fits its canvas: the radius of 13.7 and half the line, 0.3, make 14, half of 28.
 */
export const GoToIcon = drawTurning<GO_TO_DIRECTION>(
  'ui-kit-icon_go-to',
  '0 0 28 28',
  GO_TO_DIRECTION.DOWN,
  <>
    <circle cx={14} cy={14} r={13.7} strokeWidth={0.6} />
    <path
      fillRule="evenodd"
      d="M12 9a.7.7 0 0 1 1 0l4.5 4.5a.7.7 0 0 1 0 1L13 19a.7.7 0 0 1-1-1l4-4-4-4a.7.7 0 0 1 0-1z"
    />
  </>,
);
