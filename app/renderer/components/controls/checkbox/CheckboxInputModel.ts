/*
 * Holds the state of one checkbox, or of a group of entries, and prepares it for a template. A
 * toggle flips the state and then reports it to an optional callback together with the value. That
 * value is only passed along and is not part of the template data.
 */
import { Attribute, Model } from '../../../core/mvc';
import { ControlModel } from '../../view';

type Entry = { isChecked?: boolean };

interface CheckboxAttributes<Value = unknown> {
  isChecked?: boolean;
  value?: Value;
  /** The label, already translated. */
  viewValue?: string;
  isLikeRadio?: boolean;
  isHorizontally?: boolean;
  isDisabled?: boolean;
  textColor?: string;
  items?: Entry[];
  displayFn?(entry: Entry): unknown;
  changeCheckedState?(isChecked: boolean, value: Value): unknown;
}

@Model({
  defaults: {
    isChecked: false,
    value: null,
    viewValue: '',
    isLikeRadio: false,
    items: [],
    isHorizontally: false,
    textColor: null,
    displayFn: (entry: unknown) => entry,
  },
})
export class CheckboxInputModel<Value = unknown> extends ControlModel<CheckboxAttributes<Value>> {
  @Attribute isChecked!: boolean;
  @Attribute value!: Value;
  @Attribute viewValue!: string;
  @Attribute isLikeRadio!: boolean;
  @Attribute isHorizontally!: boolean;
  @Attribute textColor!: string | null;
  @Attribute items!: Entry[];
  @Attribute displayFn!: (entry: Entry) => unknown;
  @Attribute changeCheckedState?: CheckboxAttributes<Value>['changeCheckedState'];

  get viewItems() {
    // With the default `displayFn` the label is the whole entry, so entries that are objects need
    // a function of their own.
    return this.items.map((entry) => ({ isChecked: entry.isChecked, viewValue: this.displayFn(entry) }));
  }

  checked(): void {
    // Flipped before the call, so the callback gets the new state: a first click on an unchecked
    // box reports true.
    this.isChecked = !this.isChecked;
    this.changeCheckedState?.(this.isChecked, this.value);
  }

  toJSON() {
    const { viewValue, isChecked, isHorizontally, isLikeRadio, textColor } = this;
    // Entries take the place of the model's own label and state; the two forms don't appear
    // together.
    const content = this.items.length > 0 ? { items: this.viewItems } : { viewValue, isChecked };
    return { ...content, isHorizontally, isLikeRadio, textColor };
  }
}
