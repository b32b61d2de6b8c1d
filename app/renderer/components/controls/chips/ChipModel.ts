/*
 * Connects a list of chips with its owner: it carries the items and display settings and passes
 * events on to optional callbacks. The collection belongs to the owner, and nothing here adds to
 * it or takes from it.
 */
import type Backbone from 'backbone';
import type { IconRecord } from '../../../../ui/icon';
import { Attribute, Model } from '../../../core/mvc';
import { ControlModel } from '../../view';

interface ChipAttributes {
  /** Models with the attributes `name`, `isSelected`, `status` and `icon`. */
  items: Backbone.Collection;
  isBeforeIcon?: boolean;
  isAfterIcon?: boolean;
  getChipIcon?(item: Backbone.Model): IconRecord | null | undefined;
  /** Tells items of one name apart. */
  getChipNote?(item: Backbone.Model): string;
  handleChipRemoved?(item: Backbone.Model): unknown;
  /** The last chip has come into view: time for more items. */
  handleIntersection?(): unknown;
}

@Model({ defaults: { items: null, isBeforeIcon: true, isAfterIcon: false } })
export class ChipModel extends ControlModel<ChipAttributes> {
  @Attribute items!: Backbone.Collection | null;
  @Attribute isBeforeIcon!: boolean;
  @Attribute isAfterIcon!: boolean;
  @Attribute getChipIcon?: ChipAttributes['getChipIcon'];
  @Attribute getChipNote?: ChipAttributes['getChipNote'];
  @Attribute handleChipRemoved?: ChipAttributes['handleChipRemoved'];
  @Attribute handleIntersection?: ChipAttributes['handleIntersection'];

  removeItem(item: Backbone.Model): void {
    // Only reports. An item that should leave the collection has to be taken out by the callback.
    this.handleChipRemoved?.(item);
  }

  getItemIcon(item: Backbone.Model): void {
    // Written to the item, where its chip listens for the change. Without a function or a result
    // the icon becomes null, which clears an earlier one.
    item.set('icon', this.getChipIcon?.(item) ?? null);
  }

  handleChipIntersection(): void {
    this.handleIntersection?.();
  }
}
