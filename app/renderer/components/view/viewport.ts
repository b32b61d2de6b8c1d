import { TITLE_BAR_CONTENT_AREA } from '../../../shared/records';

export interface Size {
  width: number;
  height: number;
}

export function viewportSize(): Size {
  return { width: document.documentElement.clientWidth, height: document.documentElement.clientHeight };
}

/** Where the page begins: the title bar above it covers whatever floats. */
export function contentTop(): number {
  return document.getElementById(TITLE_BAR_CONTENT_AREA)?.getBoundingClientRect().top ?? 0;
}

/** The start nearest to the wanted one at which something of that length lies between the two bounds. */
export function keepInside(start: number, length: number, end: number, begin = 0): number {
  return Math.max(begin, Math.min(start, end - length));
}
