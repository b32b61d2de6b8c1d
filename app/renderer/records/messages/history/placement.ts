import type Backbone from 'backbone';
import { MESSAGE_RENDER_DIRECTION } from '../../../core/consts';

/** Travels with every "add" of a day, a block or a message: the views place and scroll by it. */
export interface Placement {
  direction?: string;
  /** Set, the row does not ask for a scroll to the bottom. */
  scrollBottom?: boolean;
  /** A live message, not one of a page. */
  isNew?: boolean;
  /** An unsent message of earlier: it goes where its time is among the others, until it reaches the server. */
  byTime?: boolean;
  /** Its place in its list, instead of an end. */
  at?: number;
}

export function isOlder({ direction }: Placement): boolean {
  return direction === MESSAGE_RENDER_DIRECTION.PREPEND;
}

/** Unless a place is given, older things go to the front and all others to the end. */
export function place<Item extends Backbone.Model>(
  list: Backbone.Collection<Item>,
  entry: object,
  options: Placement & Backbone.Parseable,
): Item {
  return list.add(entry, { ...options, at: options.at ?? (isOlder(options) ? 0 : list.length) });
}
