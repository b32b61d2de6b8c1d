/*
 * Passes changes of a selection on to its rows through one listener per selection. The first row
 * to follow subscribes, and the last to stop unsubscribes and drops the entry, so a later row
 * starts afresh.
 */
import type { MessageSelection } from './RowOptions';

interface Row {
  onHasSelectedMessage(): void;
}

const followers = new WeakMap<MessageSelection, { rows: Set<Row>; tell(): void }>();

/** All rows of a selection share one subscription to it. Answers the way to stop. */
export function followSelection(selection: MessageSelection, row: Row): () => void {
  const shared = followers.get(selection) ?? subscribe(selection);
  shared.rows.add(row);
  return () => {
    // Stopping twice does nothing, as `delete` answers false the second time.
    if (!shared.rows.delete(row) || shared.rows.size > 0) return;
    selection.off('update reset', shared.tell);
    followers.delete(selection);
  };
}

function subscribe(selection: MessageSelection) {
  const rows = new Set<Row>();
  const shared = {
    rows,
    tell() {
      for (const row of rows) row.onHasSelectedMessage();
    },
  };
  selection.on('update reset', shared.tell);
  followers.set(selection, shared);
  return shared;
}
