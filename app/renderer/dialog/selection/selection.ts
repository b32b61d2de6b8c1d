import type { MessageModel } from '../../records/messages';
import type { Selection } from '../OpenChat';

export function cancelSelection(selection: Selection): void {
  for (const message of selection.remove([...selection.models])) message.set({ selected: false });
}

/** A selection outlives a jump that replaces the history. When a selected message is loaded again, its new record takes over. */
export function keepSelected(selection: Selection, message: MessageModel): void {
  const former = selection.get(String(message.id));
  if (!former || former === message) return;
  selection.remove(former, { silent: true });
  selection.add(message.set({ selected: true }, { silent: true }), { silent: true });
}
