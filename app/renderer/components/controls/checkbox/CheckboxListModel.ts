/*
 * Remembers which entries of a list are checked and reports changes to an optional callback. The
 * stored entries are what a later render starts from.
 */
import { Attribute, Model } from '../../../core/mvc';
import { ControlModel } from '../../view';

interface CheckboxListItem<Value> {
  value: Value;
  viewValue: string;
  isChecked?: boolean;
}

interface CheckboxListAttributes<Value> {
  items: CheckboxListItem<Value>[];
  isLikeRadio?: boolean;
  isHorizontally?: boolean;
  changeCheckedState?(isChecked: boolean, value: Value): unknown;
}

@Model({ defaults: { items: [], isLikeRadio: false, isHorizontally: false } })
export class CheckboxListModel<Value = unknown> extends ControlModel<CheckboxListAttributes<Value>> {
  @Attribute items!: CheckboxListItem<Value>[];

  checked(isChecked: boolean, value: Value): void {
    // The changed entry is copied, not altered in place. Entries are matched by identity of their
    // value, so two with the same value change together.
    const items = this.items.map((item) => (item.value === value ? { ...item, isChecked } : item));
    // Silent, because the box has redrawn itself: rebuilding the list would take the focus from it.
    this.set({ items }, { silent: true });
    // Called after the update, so a callback that reads `items` finds the new state.
    this.get('changeCheckedState')?.(isChecked, value);
  }

  toJSON() {
    return { items: this.items, isLikeRadio: this.get('isLikeRadio'), isHorizontally: this.get('isHorizontally') };
  }
}
