/*
 * Works out where windows go: which display a rectangle belongs to, how to centre it, and how to
 * bring it back into reach. First bounds get default sizes, are centred unless a full position is
 * given, and then pass through the same fitting as any others.
 */
import type { Display, Displays, Rect, Size } from '../api';

function overlap(a: Rect, b: Rect): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x);
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y);
  // Each side is cut off at zero before multiplying; two negative gaps would otherwise give a
  // positive area.
  return Math.max(0, width) * Math.max(0, height);
}

/** A mirrored display shows what another one shows. */
function isMirror(area: Rect, index: number, areas: Rect[]): boolean {
  const covers = (one: Rect, other: Rect) => overlap(one, other) === other.width * other.height;
  // Of equal areas the earliest stays, while a smaller one inside a larger goes wherever it stands
  // in the list.
  return areas.some((other, at) => at !== index && covers(other, area) && (at < index || !covers(area, other)));
}

function distance(a: Rect, b: Rect): number {
  return Math.hypot(a.x + a.width / 2 - b.x - b.width / 2, a.y + a.height / 2 - b.y - b.height / 2);
}

export function centered({ width, height }: Size, area: Rect): Rect {
  // A rectangle wider than the area starts at its left edge, so its beginning stays in view. A
  // width of 1000 in 1920 starts at 460.
  const x = area.x + Math.max(0, Math.round((area.width - width) / 2));
  const y = area.y + Math.max(0, Math.round((area.height - height) / 2));
  return { x, y, width, height };
}

export function scaled({ x, y, width, height }: Rect, factor: number): Rect {
  const scale = (value: number) => Math.round(value * factor);
  // A size never rounds down to zero, while a position may be zero or negative.
  return { x: scale(x), y: scale(y), width: Math.max(1, scale(width)), height: Math.max(1, scale(height)) };
}

/** The first display of the list is the primary one. */
export function displaysFrom(list: () => Display[]): Displays {
  const first = (displays: Display[]) => {
    if (!displays[0]) throw new Error('Displays are known only once the application is ready');
    return displays[0];
  };
  return {
    all: () => [...list()],
    primary: () => first(list()),
    // The largest overlap wins. Where overlaps are equal, as with a rectangle outside all
    // displays, the nearest centre decides.
    matching: (bounds) =>
      first(
        list().toSorted(
          (a, b) =>
            overlap(b.bounds, bounds) - overlap(a.bounds, bounds) ||
            distance(a.bounds, bounds) - distance(b.bounds, bounds),
        ),
      ),
  };
}

/**
 * The same place, unless a part of it lies beyond what the displays offer: the one where the user has left the window may
 * be gone or smaller now, and the title bar's buttons out of reach.
 */
export function fitted(bounds: Rect, minSize: Size | undefined, displays: Display[]): Rect {
  // Without mirrors taken out, shared space would count twice: two equal 1920 wide displays would
  // each show 920 x 500 of a 1000 x 500 window at x 1000, and the sum would pass for full view.
  const areas = displays.map(({ workArea }) => workArea).filter((...place) => !isMirror(...place));
  const seen = areas.reduce((sum, area) => sum + overlap(area, bounds), 0);
  if (seen >= bounds.width * bounds.height) return bounds;
  const { workArea } = displaysFrom(() => displays).matching(bounds);
  // The least size wins over the work area, so a window may still reach beyond the right or lower
  // edge.
  const width = Math.max(Math.min(bounds.width, workArea.width), minSize?.width ?? 1);
  const height = Math.max(Math.min(bounds.height, workArea.height), minSize?.height ?? 1);
  // The left edge is applied last and therefore wins when the window is wider than the area.
  const x = Math.max(workArea.x, Math.min(bounds.x, workArea.x + workArea.width - width));
  const y = Math.max(workArea.y, Math.min(bounds.y, workArea.y + workArea.height - height));
  return { x, y, width, height };
}

export function initialBounds(wanted: Partial<Rect> | undefined, minSize: Size | undefined, displays: Displays): Rect {
  const width = Math.max(wanted?.width ?? 800, minSize?.width ?? 1);
  const height = Math.max(wanted?.height ?? 600, minSize?.height ?? 1);
  const { x, y } = wanted ?? {};
  // One coordinate alone is not enough; the window is then centred on the primary display.
  const isPlaced = x !== undefined && y !== undefined;
  const bounds = isPlaced ? { x, y, width, height } : centered({ width, height }, displays.primary().workArea);
  return fitted(bounds, minSize, displays.all());
}
