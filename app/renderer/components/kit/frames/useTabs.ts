import { type MouseEvent, useRef, type WheelEvent } from 'react';

const DRAG_THRESHOLD_PX = 5;
const WHEEL_FACTOR = 0.15;

/** A strip of tabs that scrolls by dragging and by the wheel. The click that ends a drag selects nothing. */
export function useTabs<Key extends string | number>({ onChange }: { onChange?: (key: Key) => void }) {
  const listRef = useRef<HTMLUListElement>(null);
  const drag = useRef<{ startX: number; startScroll: number }>(null);
  const hasMoved = useRef(false);

  function select(key: Key) {
    const list = listRef.current;
    const tab = list?.querySelector<HTMLElement>(`[data-key="${CSS.escape(String(key))}"]`);
    if (list && tab) list.scrollTo({ left: tab.offsetLeft - list.offsetLeft, behavior: 'smooth' });
    onChange?.(key);
  }

  return {
    listRef,
    handleMouseDown(event: MouseEvent) {
      event.preventDefault();
      event.stopPropagation();
      if (!listRef.current) return;
      drag.current = { startX: event.clientX, startScroll: listRef.current.scrollLeft };
      hasMoved.current = false;
    },
    handleMouseMove(event: MouseEvent) {
      event.preventDefault();
      if (!drag.current || !listRef.current) return;
      const distance = event.clientX - drag.current.startX;
      listRef.current.scrollLeft = drag.current.startScroll - distance;
      if (Math.abs(distance) > DRAG_THRESHOLD_PX) hasMoved.current = true;
    },
    handleMouseUp(event: MouseEvent) {
      event.stopPropagation();
      drag.current = null;
    },
    handleMouseLeave() {
      drag.current = null;
    },
    handleWheel(event: WheelEvent) {
      if (listRef.current) listRef.current.scrollLeft += event.deltaY * WHEEL_FACTOR;
    },
    handleClick: (key: Key) => (event: MouseEvent) => {
      event.stopPropagation();
      // A press by key counts no clicks, and must not be taken for the end of an earlier drag.
      const endsDrag = hasMoved.current && event.detail > 0;
      hasMoved.current = false;
      if (!endsDrag) select(key);
    },
  };
}
