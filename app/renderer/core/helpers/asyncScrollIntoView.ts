const FRAMES_AT_REST = 3;

/** Scrolls smoothly and resolves when the element has come to rest; rejects when that takes too long. */
export function asyncScrollIntoView(
  element: unknown,
  options?: ScrollIntoViewOptions,
  timeoutMs = 2000,
): Promise<void> {
  return new Promise((resolve, reject) => {
    if (!(element instanceof Element)) throw new TypeError('Only an element can be scrolled into view');
    let lastTop: number | undefined;
    let stillFrames = 0;

    const watch = () => {
      const { top } = element.getBoundingClientRect();
      stillFrames = top === lastTop ? stillFrames + 1 : 0;
      lastTop = top;
      if (stillFrames < FRAMES_AT_REST) {
        frame = requestAnimationFrame(watch);
        return;
      }
      clearTimeout(timer);
      resolve();
    };

    element.scrollIntoView({ behavior: 'smooth', ...options });
    let frame = requestAnimationFrame(watch);
    const timer = setTimeout(() => {
      cancelAnimationFrame(frame);
      reject(new Error('The element did not come to rest in time'));
    }, timeoutMs);
  });
}
