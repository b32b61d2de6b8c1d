/*
 * Finds the item that a value stands for and describes the items as plain records for a control to
 * draw. Equality, label and outgoing value come from three replaceable functions. The selection is
 * looked up at each read and not stored, so both describe methods follow a change of items or
 * value.
 */
import { isEmpty } from 'underscore';
import { Attribute } from '../../core/mvc';
import { ControlModel } from '../view';

interface ChoiceAttributes<Item> {
  items?: readonly Item[];
  value?: Item | null;
  compareWith?: (one: Item, other: Item) => boolean;
  displayFn?: (item: Item) => unknown;
  valueFn?: (item: Item) => unknown;
}

export const CHOICE_DEFAULTS = {
  items: [],
  value: null,
  // Identity is the default, so an equal copy of an object item selects nothing until a
  // `compareWith` is passed.
  compareWith: (one: unknown, other: unknown) => one === other,
  displayFn: (item: unknown) => item,
  valueFn: (item: unknown) => item,
};

/** One value out of a list: what radio groups and selects have in common. */
export class ChoiceModel<Item, Own = unknown> extends ControlModel<ChoiceAttributes<Item> & Own> {
  @Attribute items!: readonly Item[];
  @Attribute value!: Item | null;
  @Attribute compareWith!: (one: Item, other: Item) => boolean;
  @Attribute displayFn!: (item: Item) => unknown;
  @Attribute valueFn!: (item: Item) => unknown;

  get selectedItem(): Item | undefined {
    const { value } = this;
    // Only null and undefined mean "no choice": a value of 0 is still looked up.
    return value === null || value === undefined ? undefined : this.items.find((item) => this.compareWith(item, value));
  }

  /** A number, or a device record of the browser, has no fields of its own and still is a choice. */
  checkItemEmpty(item: unknown): item is null | undefined {
    if (item === null || item === undefined) return true;
    // Only arrays and plain objects are tested for content, because underscore calls a number
    // empty too: `{}` is empty here, 0 is not.
    return (Array.isArray(item) || Object.getPrototypeOf(item) === Object.prototype) && isEmpty(item);
  }

  protected describeChoices(mark: 'checked' | 'selected') {
    const selected = this.selectedItem;
    return this.items.map((item) => ({
      [mark]: selected !== undefined && this.compareWith(item, selected),
      viewValue: this.displayFn(item),
      value: this.valueFn(item),
    }));
  }

  protected describeSelected(): unknown {
    const selected = this.selectedItem;
    return selected === undefined ? null : this.displayFn(selected);
  }
}
