const TALL_RATIO = 3;

/** Of such a picture, shown as a whole, only a thread would be left. */
export function isTall({ width, height }: { width: number; height: number }): boolean {
  return height > width * TALL_RATIO;
}
