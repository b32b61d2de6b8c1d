import type Backbone from 'backbone';
import { MESSAGE_RENDER_DIRECTION } from '../../../core/consts';

/** Travels with every "add" of a day, a block or a message: the views place and scroll by it. */
export interface Placement {
  direction?: string;
  /** Set, the row does not ask for a scroll to the bottom. */
  scrollBottom?: boolean;
  /** A live message, not one of a page. */
  isNew?: boolean;
}

export function isOlder({ direction }: Placement): boolean {
  return direction === MESSAGE_RENDER_DIRECTION.PREPEND;
}

/** Older things go to the front, all others to the end. */
export function place<Item extends Backbone.Model>(
  list: Backbone.Collection<Item>,
  entry: object,
  options: Placement & Backbone.Parseable,
): Item {
  return list.add(entry, { ...options, at: isOlder(options) ? 0 : list.length });
}
