import { Attribute, Model } from '../../../core/mvc';
import { CHOICE_DEFAULTS, ChoiceModel } from '../ChoiceModel';

interface SelectAttributes<Item> {
  title?: string | null;
  onSelect?(item: Item): unknown;
  /** Of the list, in pixels. */
  minWidth?: number;
  /** False when the owner opens the list from an element of its own, `keyElem`. */
  isNeedPreview?: boolean;
  /** Clicks inside it leave the list open. */
  keyElem?: Element | null;
}

@Model({ defaults: { ...CHOICE_DEFAULTS, title: null } })
export class SelectInputModel<Item = unknown> extends ChoiceModel<Item, SelectAttributes<Item>> {
  @Attribute onSelect?: SelectAttributes<Item>['onSelect'];

  get viewItems() {
    return this.describeChoices('selected');
  }

  select(index: number): void {
    const item = this.items[index];
    if (this.checkItemEmpty(item)) return;
    this.value = item;
    this.onSelect?.(item);
  }

  delete(index: number): Item {
    const item = this.items[index];
    if (this.checkItemEmpty(item)) throw new Error(`Couldn't delete by ${index} index`);

    const remaining = this.items.toSpliced(index, 1);
    const selected = this.selectedItem;
    if (selected !== undefined && this.compareWith(item, selected)) this.value = remaining[0] ?? null;
    this.items = remaining;
    return item;
  }

  toJSON() {
    return { title: this.get('title'), selectedItem: this.describeSelected(), items: this.viewItems };
  }
}
