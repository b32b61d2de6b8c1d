import { useVirtualizer } from '@tanstack/react-virtual';
import { type ComponentProps, type ReactNode, useCallback, useRef } from 'react';
import { useEvent } from '../../islands';
import { VirtualList } from './VirtualList';

interface VirtualRowsProps<Item> extends Omit<ComponentProps<'div'>, 'ref'> {
  items: readonly Item[];
  /** Measured heights are remembered under this key, so they survive rows being added above. */
  getKey: (item: Item) => string | number;
  renderItem: (item: Item, index: number) => ReactNode;
  /** A typical row's height; the real ones are measured. */
  estimatedRowHeight?: number;
}

const ROWS_BEYOND_EACH_EDGE = 10;

/** Any number of rows of any height, of which only those near the visible ones are in the page. */
export function VirtualRows<Item>({
  items,
  getKey,
  renderItem,
  estimatedRowHeight = 56,
  ...rest
}: VirtualRowsProps<Item>) {
  const scroller = useRef<HTMLDivElement>(null);
  const keyOf = useEvent(getKey);
  const virtualizer = useVirtualizer({
    count: items.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => estimatedRowHeight,
    // A new function here makes the virtualizer lay out every row again.
    getItemKey: useCallback(
      (index: number) => (index < items.length ? keyOf(items[index] as Item) : index),
      [items, keyOf],
    ),
    overscan: ROWS_BEYOND_EACH_EDGE,
  });
  const rows = virtualizer.getVirtualItems();

  return (
    <VirtualList role="list" {...rest} ref={scroller}>
      <VirtualList.Body start={rows[0]?.start ?? 0} totalSize={virtualizer.getTotalSize()}>
        {rows.map(({ key, index }) => (
          <VirtualList.Item
            key={key}
            index={index}
            ref={virtualizer.measureElement}
            role="listitem"
            aria-posinset={index + 1}
            aria-setsize={items.length}
          >
            {renderItem(items[index] as Item, index)}
          </VirtualList.Item>
        ))}
      </VirtualList.Body>
    </VirtualList>
  );
}
