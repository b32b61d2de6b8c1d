import { ARROW_POSITION_X, ARROW_POSITION_Y } from '../../overlay';
import type { Size } from '../../view';

export interface Point {
  x: number;
  y: number;
}

export interface Edges {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

type ValueOf<Table> = Table[keyof Table];

/** The style property of the one corner that is square, because it points at what the menu belongs to. */
export type Corner = `${ValueOf<typeof ARROW_POSITION_Y>}${ValueOf<typeof ARROW_POSITION_X>}`;

/** The gap between the main list and a submenu on its right. */
export const PERMANENT_INNER_OFFSET = 4;
export const SUBVIEW_GAP = 8;
const PAGE_MARGIN = 10;

export const cornerOf = (isTop: boolean, isLeft: boolean): Corner =>
  `${ARROW_POSITION_Y[isTop ? 'TOP' : 'BOTTOM']}${ARROW_POSITION_X[isLeft ? 'LEFT' : 'RIGHT']}`;

export function roomInside({ top, bottom, left, right }: Edges): Edges {
  return { top: top + PAGE_MARGIN, bottom: bottom - PAGE_MARGIN, left: left + PAGE_MARGIN, right: right - PAGE_MARGIN };
}

export function keepInside({ x, y }: Point, { width, height }: Size, room: Edges): Point {
  return {
    x: Math.max(room.left, Math.min(x, room.right - width)),
    y: Math.max(room.top, Math.min(y, room.bottom - height)),
  };
}

/** Below and right of the point; on the other side of it where there is no room. */
export function placeList(point: Point, size: Size, room: Edges): Point {
  const x = point.x + size.width > room.right ? point.x - size.width : point.x;
  const y = point.y + size.height > room.bottom ? point.y - size.height : point.y;
  return keepInside({ x, y }, size, room);
}

export function placeSubmenu(list: Point & Size, entry: Pick<Edges, 'top' | 'bottom'>, size: Size, room: Edges) {
  const beside = list.x + list.width + PERMANENT_INNER_OFFSET;
  const fitsRight = beside + size.width <= room.right;
  const fitsBelow = entry.top + size.height <= room.bottom;
  const wanted = { x: fitsRight ? beside : list.x - size.width, y: fitsBelow ? entry.top : entry.bottom - size.height };
  return { ...keepInside(wanted, size, room), corner: cornerOf(fitsBelow, fitsRight) };
}
