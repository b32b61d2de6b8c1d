import { tabStops, takeFocus } from '../../components/focus';
import type { End } from './ScrollPosition';

const ROW = '.message[id]';
const STEPS = new Map([
  ['ArrowUp', -1],
  ['ArrowDown', 1],
]);
const ENDS = new Map<string, End>([
  ['Home', 'oldest'],
  ['End', 'newest'],
]);

/** The sender's picture belongs to the first message beside it. */
const rowOf = (element: Element | null) =>
  element?.closest(ROW) ?? element?.closest('.dialog-message')?.querySelector(ROW) ?? null;

/** A message's bubble, before the controls in it. An event that leads nowhere has none. */
const stopOf = (row: HTMLElement): HTMLElement | undefined => (row.tabIndex < 0 ? tabStops(row)[0] : row);

function findStop(list: HTMLElement, from: Element, step: number): HTMLElement | undefined {
  const rows = [...list.querySelectorAll<HTMLElement>(ROW)];
  for (let at = rows.indexOf(from as HTMLElement) + step, row = rows[at]; row; at += step, row = rows[at]) {
    const stop = stopOf(row);
    if (stop) return stop;
  }
}

/** A message that goes leaves the focus to its neighbour. */
export function leaveRow(list: HTMLElement, id: unknown): void {
  const row = rowOf(document.activeElement);
  if (!row || row.id !== id || !list.contains(row)) return;
  takeFocus(findStop(list, row, 1) ?? findStop(list, row, -1) ?? list, { from: row, preventScroll: true });
}

/**
 * Tab reaches one message with its controls, and the arrow keys walk to the others. Were every message a stop, nobody
 * would get past them: older ones come while one goes up.
 */
export function walkRowsByKey(
  area: HTMLElement,
  list: HTMLElement,
  rowsInSight: () => HTMLElement[],
  goToEnd: (end: End) => void,
  signal: AbortSignal,
): void {
  /** Answers where the focus goes; nothing when the engine finds the way itself. */
  function tab(focused: HTMLElement, isBack: boolean): HTMLElement | undefined {
    const stops = tabStops(area);
    const next = stops[stops.indexOf(focused) + (isBack ? -1 : 1)];
    const row = focused === list ? null : rowOf(focused);
    if (row) {
      if (next && rowOf(next) === row) return undefined;
      if (isBack) return list;
      // From the list's end the engine goes on to what follows.
      takeFocus(list.querySelector('.chat-bottom-anchor'), { preventScroll: true });
      return undefined;
    }
    if (!next || !rowOf(next)) return undefined;
    return rowsInSight().map(stopOf).findLast(Boolean);
  }

  function handleKey(event: KeyboardEvent): void {
    const focused = document.activeElement as HTMLElement;
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const step = STEPS.get(event.key);
    const row = rowOf(focused) as HTMLElement | null;
    const end = ENDS.get(event.key);
    if (end && !event.shiftKey && (focused === list || (row && focused === stopOf(row)))) {
      event.preventDefault();
      // The row may leave the page on the way, and would take the focus with it.
      takeFocus(list, { preventScroll: true });
      goToEnd(end);
      return;
    }
    const target =
      event.key === 'Tab'
        ? tab(focused, event.shiftKey)
        : step && row && focused === stopOf(row)
          ? findStop(list, row, step)
          : undefined;
    if (!target) return;
    event.preventDefault();
    takeFocus(target, { preventScroll: target === list });
  }

  area.addEventListener('keydown', handleKey, { signal });
}
