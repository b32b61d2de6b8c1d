export interface Size {
  width: number;
  height: number;
}

export function viewportSize(): Size {
  return { width: document.documentElement.clientWidth, height: document.documentElement.clientHeight };
}

/** The start nearest to the wanted one at which something of that length lies inside the room. */
export function keepInside(start: number, length: number, room: number): number {
  return Math.max(0, Math.min(start, room - length));
}
