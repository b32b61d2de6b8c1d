import { showNotice } from '../../message-actions';
import type { Pager } from './Pager';

/** For whoever has asked for a message, and would wonder why the history does not show it. */
export function tellIfGone(pager: Pager, id: string | undefined): void {
  if (id && pager.isGone(id)) showNotice('message-deleted');
}
