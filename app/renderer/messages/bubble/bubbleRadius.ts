function radiusForHeight(heightPx: number): number {
  if (heightPx <= 40) return 18;
  return heightPx > 51 && heightPx <= 69 ? 22 : 24;
}

let observer: ResizeObserver | undefined;

function setRadii(entries: ResizeObserverEntry[]): void {
  for (const { target, borderBoxSize } of entries) {
    const radius = radiusForHeight(Math.round(borderBoxSize[0]?.blockSize ?? 0));
    (target as HTMLElement).style.setProperty('--bubble-radius', `${radius}px`);
  }
}

/** Keeps a bubble's corners right for its height, before paint. All bubbles share one observer. Answers the way to stop. */
export function followBubbleHeight(bubble: Element | null): () => void {
  if (!bubble) return () => {};
  observer ??= new ResizeObserver(setRadii);
  observer.observe(bubble, { box: 'border-box' });
  return () => observer?.unobserve(bubble);
}
