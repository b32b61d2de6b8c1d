/*
 * Offers placeholder shapes for content that is still loading, and a container that repeats one
 * row until its space is full. The container keeps a sample of the row for measuring and derives
 * the number of copies from its height.
 */
import clsx from 'clsx';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { styledElement } from '../styledElement';
import { repeat } from './repeat';
import { type InViewOptions, useInView } from './useInView';
import './Skeleton.css';

/** Fills its space with as many copies of one placeholder row as it takes. */
function RepeateContainer({
  children,
  className,
  rootMargin = '100px',
  triggerOnce,
}: InViewOptions & { children?: ReactNode; className?: string }) {
  const { ref, element: container, inView } = useInView({ rootMargin, triggerOnce });
  const sample = useRef<HTMLDivElement>(null);
  const [count, setCount] = useState(0);

  // As a layout effect this sets the count before the browser paints; the observer then follows
  // later changes of size. Nothing is measured while the container is out of view.
  useLayoutEffect(() => {
    if (!container || !inView) return;
    const measure = () => {
      const rowHeight = sample.current?.offsetHeight;
      // A container of 300 px with rows of 70 px gets ceil(300 / 70) = 5 copies. One copy remains
      // even at height 0, and a sample without height leaves the count alone, which also avoids
      // dividing by zero.
      if (rowHeight) setCount(Math.max(1, Math.ceil(container.clientHeight / rowHeight)));
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(container);
    return () => observer.disconnect();
  }, [container, inView]);

  return (
    <div ref={ref} aria-hidden="true" className={clsx('ui-kit_skeleton-auto-fill-container', className)}>
      <div ref={sample} className="ui-kit_skeleton-measure">
        {children}
      </div>
      {inView && repeat(count, <div>{children}</div>)}
    </div>
  );
}

/**
 * `Skeleton` itself renders nothing and only holds its parts.
 */
export const Skeleton = Object.assign(() => null, {
  Line: styledElement('div', 'ui-kit__skeleton-line'),
  Circle: styledElement('div', 'ui-kit__skeleton-circle'),
  Default: styledElement('div', 'ui-kit__skeleton-default'),
  RepeateContainer,
});
