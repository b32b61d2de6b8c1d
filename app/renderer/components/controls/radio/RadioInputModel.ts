/*
 * Adds to the shared choice model two layout flags, the "checked" mark for the view's items, and
 * selection by index.
 */
import { Attribute, Model } from '../../../core/mvc';
import { CHOICE_DEFAULTS, ChoiceModel } from '../ChoiceModel';

@Model({ defaults: { ...CHOICE_DEFAULTS, isHorizontally: false, isLikeCheckbox: false } })
export class RadioInputModel<Item = unknown> extends ChoiceModel<
  Item,
  { isHorizontally?: boolean; isLikeCheckbox?: boolean }
> {
  @Attribute isHorizontally!: boolean;
  @Attribute isLikeCheckbox!: boolean;

  get viewItems() {
    return this.describeChoices('checked');
  }

  select(index: number): void {
    const item = this.items[index];
    // An index outside the list finds no item and leaves the value alone: with three items,
    // select(7) changes nothing.
    if (!this.checkItemEmpty(item)) this.value = item;
  }

  toJSON() {
    const { viewItems: items, isHorizontally, isLikeCheckbox } = this;
    return { selectedItem: this.describeSelected(), items, isHorizontally, isLikeCheckbox };
  }
}
