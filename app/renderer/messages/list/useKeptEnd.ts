import type { Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useRef } from 'react';

/** Whoever stands at the end of a list does so still when the view becomes lower. */
export function useKeptEnd(list: Virtualizer<HTMLDivElement, Element>, isAtEnd: boolean): void {
  const height = list.scrollRect?.height ?? 0;
  const last = useRef({ height, isAtEnd });
  useLayoutEffect(() => {
    const hasLostEnd = last.current.isAtEnd && !isAtEnd && height < last.current.height;
    last.current = { height, isAtEnd: isAtEnd || hasLostEnd };
    if (hasLostEnd) list.scrollToEnd();
  });
}
