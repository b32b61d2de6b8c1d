import type { Display, Displays, Rect, Size } from '../api';

function overlap(a: Rect, b: Rect): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x);
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y);
  return Math.max(0, width) * Math.max(0, height);
}

function distance(a: Rect, b: Rect): number {
  return Math.hypot(a.x + a.width / 2 - b.x - b.width / 2, a.y + a.height / 2 - b.y - b.height / 2);
}

export function centered({ width, height }: Size, area: Rect): Rect {
  const x = area.x + Math.max(0, Math.round((area.width - width) / 2));
  const y = area.y + Math.max(0, Math.round((area.height - height) / 2));
  return { x, y, width, height };
}

export function scaled({ x, y, width, height }: Rect, factor: number): Rect {
  const scale = (value: number) => Math.round(value * factor);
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
 * Where a new window goes. Its display may have been unplugged since: the place would lose it for good, and on a smaller
 * display the size would leave the buttons of its title bar out of reach.
 */
export function initialBounds(wanted: Partial<Rect> | undefined, minSize: Size | undefined, displays: Displays): Rect {
  const { x, y, width = 800, height = 600 } = wanted ?? {};
  const isPlaced = x !== undefined && y !== undefined;
  const { workArea } = isPlaced ? displays.matching({ x, y, width, height }) : displays.primary();
  const size = {
    width: Math.max(Math.min(width, workArea.width), minSize?.width ?? 1),
    height: Math.max(Math.min(height, workArea.height), minSize?.height ?? 1),
  };
  const fits = size.width >= width && size.height >= height;
  const bounds = isPlaced && fits && { x, y, ...size };
  return bounds && overlap(bounds, workArea) > 0 ? bounds : centered(size, workArea);
}
