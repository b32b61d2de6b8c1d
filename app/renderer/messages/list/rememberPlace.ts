import type { Virtualizer } from '@tanstack/react-virtual';
import { MESSAGE_LIST_ITEM_TYPE, type MessageListItem } from '../../records/messages';

export interface DrawnList {
  list: Virtualizer<HTMLDivElement, Element>;
  items: readonly MessageListItem<unknown>[];
}

interface Place {
  /** Once the list knows its new rows, and before it chooses among them. */
  aim(): void;
  /** Once they have been drawn. */
  restore(measureRow: (row: Element) => void): void;
}

function endOf(list: DrawnList['list']): Place {
  return {
    // Else the list would be drawn once as if the user had left its end, and offer the way back there.
    aim() {
      list.scrollOffset = Math.max(0, list.getTotalSize() - (list.scrollRect?.height ?? 0));
    },
    restore(measureRow) {
      // A new row may have changed its neighbours. Told of that later, the list would be drawn and laid out once more.
      for (const row of list.elementsCache.values()) measureRow(row);
      const { scrollElement } = list;
      const body = scrollElement?.lastElementChild;
      if (!scrollElement || !(body instanceof HTMLElement)) return;
      // The next drawing gives it the same height. Until then it has that of the guesses, and the way from their end to the
      // real one would count as the user's scrolling.
      body.style.height = `${list.getTotalSize()}px`;
      scrollElement.scrollTop = scrollElement.scrollHeight;
      list.scrollOffset = scrollElement.scrollTop;
    },
  };
}

/**
 * Through a change of rows the virtualizer holds the first one in sight. That is wrong at the end of the list, and
 * under a date: older messages of that day come in below it. Gives the way back for these two.
 */
export function rememberPlace({ list, items }: DrawnList): Place | undefined {
  // The wheel may have turned since the virtualizer last heard of it, and that distance would be lost.
  const offset = list.scrollElement?.scrollTop ?? 0;
  list.scrollOffset = offset;
  if (list.isAtEnd(1)) return endOf(list);

  const [first, message] = list.getVirtualItems().filter(({ end }) => end > offset);
  if (!first || !message || items[first.index]?.type !== MESSAGE_LIST_ITEM_TYPE.DATE) return undefined;

  // Its lower edge, because it loses its sender's name when it no longer opens the run.
  const lowerEdge = message.end - offset;
  const newOffset = () => {
    // While the list scrolls, its cache still holds the estimates of the rows that have just been measured.
    list.calculateRange();
    const row = list.measurementsCache.find(({ key }) => key === message.key);
    return row && row.end - lowerEdge;
  };
  return {
    aim() {
      list.scrollOffset = newOffset() ?? offset;
    },
    restore(measureRow) {
      // Told of the name's loss later, the list would make up for it once more.
      const element = list.elementsCache.get(message.key);
      if (element) measureRow(element);
      const wanted = newOffset();
      if (wanted !== undefined) list.scrollToOffset(wanted);
    },
  };
}
