import { MAX_SELECTED_MESSAGES } from '../../core/consts';
import type { MessageModel } from '../../records/messages';
import type { SelectedMessages } from '../OpenChat';
import type { SeenRow } from '../scrolling/ScrollPosition';

export function cancelSelection(selection: SelectedMessages): void {
  const messages = [...selection.models];
  selection.remove(messages);
  for (const message of messages) message.set({ selected: false });
}

/** A selection outlives a jump that replaces the history. When a selected message is loaded again, its new record takes over. */
export function keepSelected(selection: SelectedMessages, message: MessageModel): void {
  const former = selection.get(String(message.id));
  if (!former || former === message) return;
  selection.remove(former, { silent: true });
  selection.add(message.set({ selected: true }, { silent: true }), { silent: true });
}

/** A full selection takes no further message, and the other rows say so. */
export function showIfBlocked(row: Element, selection: SelectedMessages): void {
  row.classList.toggle('message__blocked', selection.length >= MAX_SELECTED_MESSAGES && !selection.get(row.id));
}

/** No row reaches beneath the list's scrollbar. There, the list itself wears the tint of the selected ones. */
export function tintScrollbarLane(list: HTMLElement, rowsInSight: SeenRow[], selection: SelectedMessages): void {
  const selected = selection.length > 0 ? rowsInSight.filter(({ piece }) => selection.get(String(piece.id))) : [];
  // Every write costs the list a look at its style, also one that changes nothing.
  if (selected.length === 0 && !list.style.background) return;
  const width = list.offsetWidth - list.clientWidth;
  const bands = selected.map(
    ({ top, bottom }) =>
      `linear-gradient(var(--row-tint) 0 0) right ${top}px / ${width}px ${bottom - top}px no-repeat border-box`,
  );
  list.style.background = bands.join();
}
