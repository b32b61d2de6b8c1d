import { observeElementOffset, useVirtualizer, type VirtualItem, type Virtualizer } from '@tanstack/react-virtual';
import { type RefObject, useCallback, useEffect, useLayoutEffect, useMemo, useReducer, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useDelayedAppearance } from '../../components/kit/resources';
import { MESSAGE_LIST_ITEM_TYPE, type MessageListItem, SCROLLING_ANIMATION_DELAY } from '../../records/messages';
import type { MessageContextValue } from '../entities/MessageContext';
import { DrawnRows, OVERSCAN_ROWS } from './DrawnRows';
import { type DrawnList, rememberPlace } from './rememberPlace';
import { useKeptEnd } from './useKeptEnd';
import { type PagingProps, usePaging } from './usePaging';

const ESTIMATED_ROW_PX = 200;
const INSET_PX = 20;
const OVERLAY_DELAYS = {
  appearenceDelay: SCROLLING_ANIMATION_DELAY.APPEAR,
  minDisplay: SCROLLING_ANIMATION_DELAY.DISAPPEAR,
};

export type ListItem = MessageListItem<MessageContextValue>;

export interface MessageListProps extends PagingProps {
  scrollContainerRef: RefObject<HTMLDivElement | null>;
  dataSource: readonly ListItem[];
  /** The first page is on its way. */
  isLoading?: boolean;
}

type List = Virtualizer<HTMLDivElement, Element>;

/** The row in the middle of the view holds its place: one that ends above it moves nothing when it changes. */
function isAboveWhatIsRead({ end }: VirtualItem, _growth: number, { scrollOffset, scrollRect }: List): boolean {
  return end <= (scrollOffset ?? 0) + (scrollRect?.height ?? 0) / 2;
}

/** All that the view shows has been drawn: what is still missing lies beyond its edges. */
function isViewDrawn({ range, options, elementsCache }: List): boolean {
  return !range || [range.startIndex, range.endIndex].every((index) => elementsCache.has(options.getItemKey(index)));
}

/** A place that the list has taken by itself is no scrolling, which would show the date and the scroll bar. */
const observeScrolling: typeof observeElementOffset = (list, tell) =>
  observeElementOffset(list, (offset, isScrolling) =>
    tell(offset, isScrolling && (list.isScrolling || offset !== list.scrollOffset)),
  );

/** A list that begins at its end, stays there while rows change, and else holds what is being read. */
export function useMessageList({
  scrollContainerRef,
  dataSource,
  isLoading = false,
  ...pagingProps
}: MessageListProps) {
  const isSkeletonVisible = useDelayedAppearance(isLoading);
  const count = isSkeletonVisible ? 0 : dataSource.length;
  const { holdPaging, handleChange } = usePaging(pagingProps, scrollContainerRef, count);

  const measuring = useRef<'at rest' | 'in a scroll'>(undefined);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  const [drawnRows] = useState(() => new DrawnRows(drawAgain));
  const hasResized = useRef(false);
  const drawn = useRef<DrawnList>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: at new rows, before the virtualizer hears of them
  const place = useMemo(() => drawn.current && rememberPlace(drawn.current), [dataSource]);

  const virtualList = useVirtualizer({
    count,
    getScrollElement: () => scrollContainerRef.current,
    observeElementOffset: observeScrolling,
    // A broken record may have no id.
    getItemKey: useCallback((index: number) => dataSource[index]?.key ?? index, [dataSource]),
    estimateSize: () => ESTIMATED_ROW_PX,
    measureElement: (row, resize, { indexFromElement, itemSizeCache, options }) => {
      const { height } = row.getBoundingClientRect();
      // Each row is reported once after it has come, with the height that is known already.
      hasResized.current ||= Boolean(resize) && height !== itemSizeCache.get(options.getItemKey(indexFromElement(row)));
      return height;
    },
    // A new one each time: what it answers depends on what is in the page.
    rangeExtractor: (range) => drawnRows.choose(range),
    paddingStart: INSET_PX,
    paddingEnd: INSET_PX,
    scrollPaddingStart: INSET_PX,
    scrollPaddingEnd: INSET_PX,
    initialOffset: count * ESTIMATED_ROW_PX,
    anchorTo: 'end',
    // By itself the list is drawn within the scroll's frame. Rows that come beyond the view's edges can wait until that
    // has been painted.
    useFlushSync: false,
    onChange(list, isUrgent) {
      if (measuring.current === 'in a scroll') return;
      const isResize = hasResized.current;
      hasResized.current = false;
      if (isUrgent && !measuring.current && (isResize || !isViewDrawn(list))) flushSync(drawAgain);
      handleChange(list);
      if (!isResize) return;
      // What was drawn along with the new sizes may have changed others, and the engine reports a row once in a frame.
      for (const row of list.elementsCache.values()) measureRow(row);
    },
  });

  useMemo(() => place?.aim(), [place]);
  virtualList.shouldAdjustScrollPositionOnItemSizeChange = isAboveWhatIsRead;

  /**
   * As a row comes into the page. During a scroll the virtualizer leaves that to its observer, and the rows, which lie
   * one below another, would stand wrong for a frame by as much as the estimate is.
   */
  const measureRow = useCallback(
    (row: Element | null) => {
      const { isScrolling } = virtualList;
      measuring.current = isScrolling ? 'in a scroll' : 'at rest';
      virtualList.isScrolling = false;
      virtualList.measureElement(row);
      virtualList.isScrolling = isScrolling;
      measuring.current = undefined;
    },
    [virtualList],
  );

  useLayoutEffect(() => {
    drawn.current = { list: virtualList, items: dataSource };
  });
  useEffect(() => drawnRows.drawOn(virtualList));
  useEffect(() => () => drawnRows.stop(), [drawnRows]);
  useLayoutEffect(() => place?.restore(measureRow), [place, measureRow]);

  const scrollToBottom = useCallback(
    (isImmediate = false) => {
      holdPaging();
      if (isImmediate) return virtualList.scrollToEnd();
      const last = virtualList.options.count - 1;
      // Gliding all the way would draw every row on it.
      if ((virtualList.range?.endIndex ?? 0) + OVERSCAN_ROWS < last) {
        virtualList.scrollToIndex(last - OVERSCAN_ROWS / 2, { align: 'end' });
      }
      requestAnimationFrame(() => requestAnimationFrame(() => virtualList.scrollToEnd({ behavior: 'smooth' })));
    },
    [holdPaging, virtualList],
  );

  const hasRows = count > 0;
  useLayoutEffect(() => {
    if (hasRows) scrollToBottom(true);
  }, [hasRows, scrollToBottom]);

  const items = virtualList.getVirtualItems();
  const offset = virtualList.scrollOffset ?? 0;
  const bottom = offset + (virtualList.scrollRect?.height ?? 0);
  const [topmost, last] = [items.find(({ end }) => end > offset), items.at(-1)];
  const topItem = topmost && dataSource[topmost.index];
  const isScrollAtBottom = !last || (last.index === count - 1 && last.end <= bottom + 1);
  useKeptEnd(virtualList, isScrollAtBottom);
  return {
    items,
    size: virtualList.getTotalSize(),
    measureRow,
    isScrollAtBottom,
    scrollToBottom,
    isSkeletonVisible,
    // A date that stands at the top itself needs no floating twin.
    scrollingDate: topItem?.type === MESSAGE_LIST_ITEM_TYPE.MESSAGE ? topItem.date : undefined,
    scrollingElementsVisible: useDelayedAppearance(virtualList.isScrolling, OVERLAY_DELAYS),
  };
}
