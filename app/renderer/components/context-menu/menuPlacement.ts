import { keepInside, type Size } from '../view';
import { CONTEXT_MENU_POSITION, type ContextMenuPosition } from './constants';

const GAP = 5;
const FLIP_GAP = 10;
const SUBMENU_GAP = 0.5;
/** The inner offset of the roomier lists, above the first entry and below the last. */
const INNER_OFFSET = 10;
export const SLOT_GAP = 10;

export interface MenuPlace {
  top: number;
  left: number;
  /** The style property of the corner that points at the anchor, and is therefore square. */
  arrowPosition: `border-${'top' | 'bottom'}-${'left' | 'right'}-radius`;
}

interface Layout {
  size: Size;
  anchor: DOMRect;
  viewport: Size;
}

interface RootLayout extends Layout {
  position: ContextMenuPosition;
  pointerX?: number;
  /** Where the page begins below the title bar. */
  contentTop?: number;
  /** Of a component attached above the list. */
  slotHeight?: number;
}

interface SubmenuLayout extends Layout {
  /** The list that holds the entry. */
  parent: DOMRect;
  hasInnerOffsets: boolean;
  isFirst: boolean;
  isLast: boolean;
}

function placeRootVertically({ size, anchor, viewport, position, contentTop = 0, slotHeight }: RootLayout) {
  const slotRoom = slotHeight === undefined ? 0 : slotHeight + SLOT_GAP;
  const belowTitleBar = (top: number) => (top < contentTop ? contentTop + GAP : top);
  const opensUp = position === CONTEXT_MENU_POSITION.TOP;
  const wanted = opensUp ? anchor.top - size.height - GAP : anchor.bottom;

  if (wanted + size.height + slotRoom >= viewport.height) {
    return { top: belowTitleBar(anchor.top - size.height - FLIP_GAP - slotRoom) + slotRoom, edge: 'bottom' } as const;
  }
  return { top: belowTitleBar(wanted) + GAP + slotRoom, edge: opensUp ? 'bottom' : 'top' } as const;
}

function wantedLeft({ size, anchor, position, pointerX }: RootLayout): number {
  if (size.width <= anchor.width) {
    if (position === CONTEXT_MENU_POSITION.AUTO) return pointerX ?? anchor.left;
    if (position === CONTEXT_MENU_POSITION.DEFAULT) return anchor.left + anchor.width / 2 - size.width / 2;
  }
  return anchor.right - size.width;
}

/** In viewport pixels. */
export function placeRootList(layout: RootLayout): MenuPlace {
  const { size, viewport, position, pointerX = 0 } = layout;
  const { top, edge } = placeRootVertically(layout);
  const left = keepInside(wantedLeft(layout), size.width, viewport.width);
  const pointsRight = left === 0 || position === CONTEXT_MENU_POSITION.TOP || pointerX >= left + size.width / 2;
  return {
    top: keepInside(top, size.height, viewport.height),
    left,
    arrowPosition: `border-${edge}-${pointsRight ? 'right' : 'left'}-radius`,
  };
}

/** Relative to the list that holds the entry. */
export function placeSubmenu(layout: SubmenuLayout): MenuPlace {
  const { size, anchor, parent, viewport, hasInnerOffsets, isFirst, isLast } = layout;
  const offset = hasInnerOffsets ? INNER_OFFSET : 0;
  const opensUp = anchor.top + size.height > viewport.height;
  const opensLeft = anchor.right + size.width > viewport.width;
  const top = opensUp ? anchor.bottom - size.height + (isLast ? offset : 0) : anchor.top - (isFirst ? offset : 0);
  return {
    top: top - parent.top,
    left: opensLeft ? -(size.width + SUBMENU_GAP) : anchor.width + SUBMENU_GAP,
    arrowPosition: `border-${opensUp ? 'bottom' : 'top'}-${opensLeft ? 'right' : 'left'}-radius`,
  };
}
