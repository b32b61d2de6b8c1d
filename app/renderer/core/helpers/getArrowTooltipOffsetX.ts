const MIN_OFFSET = 7;
const EDGE_GAP = 20;

/** Where along a tooltip its arrow stands, so that it points at the mouse and stays off the corners. */
export function getArrowTooltipOffsetX(
  { clientX, offsetX }: { clientX: number; offsetX: number },
  target: { left: number; right: number; width: number },
  tooltipWidth: number,
): number {
  const overflows = target.left + tooltipWidth > window.innerWidth;
  const offset = overflows ? clientX - (window.innerWidth - tooltipWidth - EDGE_GAP) : offsetX;

  if (offset < MIN_OFFSET) return MIN_OFFSET;
  if (offset + EDGE_GAP > tooltipWidth) return tooltipWidth - EDGE_GAP;
  if (clientX + offset <= target.right) return offset;
  return Math.abs(target.right - clientX) > offset ? MIN_OFFSET : Math.max(offset - target.width, MIN_OFFSET);
}
