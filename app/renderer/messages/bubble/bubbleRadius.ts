function radiusForHeight(heightPx: number): number {
  if (heightPx <= 40) return 18;
  return heightPx > 51 && heightPx <= 69 ? 22 : 24;
}

/** What the style sheet gives a bubble of one line. */
const USUAL_RADIUS = radiusForHeight(0);
let observer: ResizeObserver | undefined;

function setRadii(entries: ResizeObserverEntry[]): void {
  for (const { target, borderBoxSize } of entries) {
    const radius = radiusForHeight(Math.round(borderBoxSize[0]?.blockSize ?? 0));
    const { style } = target as HTMLElement;
    // Each write has the whole bubble styled once more.
    if (radius !== USUAL_RADIUS || style.length > 0) style.setProperty('--bubble-radius', `${radius}px`);
  }
}

/** Keeps a bubble's corners right for its height, before paint. All bubbles share one observer. Answers the way to stop. */
export function followBubbleHeight(bubble: Element | null): () => void {
  if (!bubble) return () => {};
  observer ??= new ResizeObserver(setRadii);
  observer.observe(bubble, { box: 'border-box' });
  return () => observer?.unobserve(bubble);
}
