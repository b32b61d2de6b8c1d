import { useEffect, useState } from 'react';

export interface InViewOptions {
  rootMargin?: string;
  /** The first sighting counts for good. */
  triggerOnce?: boolean;
}

/** Whether the element that is given `ref` lies in or near the visible area. */
export function useInView<Target extends Element = HTMLDivElement>({
  rootMargin,
  triggerOnce = false,
}: InViewOptions = {}) {
  const [element, ref] = useState<Target | null>(null);
  const [inView, setInView] = useState(false);
  const isSettled = triggerOnce && inView;

  useEffect(() => {
    if (isSettled) return;
    if (!element) return setInView(false);
    const observer = new IntersectionObserver((entries) => setInView(!!entries.at(-1)?.isIntersecting), { rootMargin });
    observer.observe(element);
    return () => observer.disconnect();
  }, [element, rootMargin, isSettled]);

  return { ref, element, inView };
}
