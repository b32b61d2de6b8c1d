import type { Virtualizer } from '@tanstack/react-virtual';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { useEvent } from '../../components/islands';
import { OVERSCAN_ROWS } from './DrawnRows';

/** Beyond the view: ten before the last that the list draws there. */
const THRESHOLD_ROWS = OVERSCAN_ROWS + 10;
const STILL_MS = 500;

export interface PagingProps {
  onLoadMoreTop?(): void;
  onLoadMoreBottom?(): void;
  isFetchingPrev?: boolean;
  isFetchingNext?: boolean;
}

/** Asks for more rows when the user scrolls towards an end, and never for a scroll of the list's own. */
export function usePaging(props: PagingProps, container: RefObject<HTMLElement | null>, count: number) {
  const [isHeld, setHeld] = useState(true);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  /** Until the list has been still for a while. */
  const holdPaging = useEvent(() => {
    setHeld(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setHeld(false), STILL_MS);
  });

  const isAskOwed = useRef(false);
  const askForOlder = useEvent(() => {
    isAskOwed.current = Boolean(props.isFetchingPrev);
    if (!props.isFetchingPrev) props.onLoadMoreTop?.();
  });

  const wasScrolling = useRef(false);
  const handleChange = useEvent((list: Virtualizer<HTMLDivElement, Element>) => {
    const hasStopped = wasScrolling.current && !list.isScrolling;
    wasScrolling.current = list.isScrolling;
    if (count === 0) return;
    if (isHeld) return holdPaging();
    const { startIndex: first, endIndex: last } = list.calculateRange() ?? { startIndex: count, endIndex: 0 };
    // The last pixels to the top bring no new row into sight, and so are told of only when the list stands still.
    const hasStoppedAtTop = hasStopped && container.current?.scrollTop === 0;
    if (hasStoppedAtTop || (list.scrollDirection === 'backward' && first <= THRESHOLD_ROWS)) askForOlder();
    const isNearEnd = list.scrollDirection === 'forward' && last >= count - 1 - THRESHOLD_ROWS;
    if (isNearEnd && !props.isFetchingNext) props.onLoadMoreBottom?.();
  });

  // No scroll will ask where the rows do not fill the list, or where the top was reached while paging was held.
  useEffect(() => {
    if (!isHeld && count > 0 && container.current?.scrollTop === 0) askForOlder();
  }, [isHeld, count, container, askForOlder]);

  // A short page may leave the list at its top, where no scroll can ask again. A page that failed owes nothing.
  useEffect(() => {
    if (!props.isFetchingPrev && isAskOwed.current && container.current?.scrollTop === 0) askForOlder();
  }, [props.isFetchingPrev, container, askForOlder]);

  return { holdPaging, handleChange };
}
