import { keepInside, type Size } from '../view';
import type { TooltipPosition } from './TooltipModel';

const VERTICAL_GAP = 5;
const SIDE_GAP = 10;

interface TooltipLayout {
  position: TooltipPosition;
  target: DOMRect;
  size: Size;
  viewport: Size;
  /** Where the page begins below the title bar. */
  contentTop?: number;
  offsetTop?: number;
  offsetLeft?: number;
}

interface TooltipPlace {
  top: number;
  left: number;
  /** Where it ended up, which differs from the wanted position after a flip. */
  side: TooltipPosition;
}

function centredLeft({ target, size, viewport, offsetLeft }: TooltipLayout): number {
  return offsetLeft || keepInside(target.left + target.width / 2 - size.width / 2, size.width, viewport.width);
}

function placeAboveOrBelow(layout: TooltipLayout, wanted: 'top' | 'bottom'): TooltipPlace {
  const { target, size, viewport, offsetTop, contentTop = 0 } = layout;
  const left = centredLeft(layout);
  if (offsetTop) return { top: offsetTop, left, side: wanted };

  // It rises by the target's height, or by its own where it would otherwise cover the target.
  const rise = size.height > target.height + VERTICAL_GAP ? size.height : target.height;
  const tops = { top: target.top - rise - VERTICAL_GAP, bottom: target.bottom + VERTICAL_GAP };
  const fits = { top: target.top - rise > contentTop, bottom: tops.bottom + size.height <= viewport.height };
  const opposite = wanted === 'top' ? 'bottom' : 'top';
  const side = fits[wanted] ? wanted : opposite;
  return { top: keepInside(tops[side], size.height, viewport.height, layout.contentTop), left, side };
}

function placeBeside(layout: TooltipLayout, wanted: 'left' | 'right'): TooltipPlace {
  const { target, size, viewport, offsetTop, offsetLeft } = layout;
  const top =
    offsetTop ||
    keepInside(target.top + target.height / 2 - size.height / 2, size.height, viewport.height, layout.contentTop);
  if (offsetLeft) return { top, left: offsetLeft, side: wanted };

  const lefts = { left: target.left - size.width - SIDE_GAP, right: target.right + SIDE_GAP };
  const fits = { left: lefts.left > 0, right: lefts.right + size.width <= viewport.width };
  const opposite = wanted === 'left' ? 'right' : 'left';
  const side = fits[wanted] ? wanted : opposite;
  return { top, left: fits[side] ? lefts[side] : 0, side };
}

/** Next to the target on the wanted side, or on another one where it would leave the window. */
export function placeTooltip(layout: TooltipLayout): TooltipPlace {
  const { position, size, viewport } = layout;
  if (position === 'center') {
    return { top: (viewport.height - size.height) / 2, left: (viewport.width - size.width) / 2, side: position };
  }
  const place =
    position === 'top' || position === 'bottom' ? placeAboveOrBelow(layout, position) : placeBeside(layout, position);
  return place.left === 0 ? placeAboveOrBelow(layout, 'top') : place;
}
