/*
 * Holds one row of the phone popup: a number that is reshaped at each keystroke and a name that is
 * checked on submitting. It reports changes and the wish to be removed to its owner, which reads
 * `number` and `name` back from it.
 */
import { BaseView, View } from '../../components/view';
import { Event } from '../../core/mvc';
import template from './GroupAddExternalNumberForm.hbs';
import { dialledPart, retype } from './phoneNumbers';

const NAME_MAX_LENGTH = 100;

interface Options {
  onNumberChange(): void;
  onRemove(): void;
}

/** One outside phone while it is typed. The fields are never drawn anew, so they keep the focus. */
@View({ className: 'add-number-form__item' })
export class GroupAddExternalNumberForm extends BaseView<undefined, Options> {
  /**
   * The text last written into the number field. `number` is derived from it, and a shorter new
   * value means that something was deleted.
   */
  declare private shown: string;

  get number(): string {
    return dialledPart(this.shown);
  }

  get name(): string {
    return String(this.$('.js-phone-name').val()).trim();
  }

  render(): this {
    // Needed before the first reading of `number`, which the owner does right after drawing the
    // row.
    this.shown = '';
    this.$el.html(template());
    return this;
  }

  /** Marks the name when it is no good. */
  validate(): boolean {
    // Counted after trimming: spaces alone are wrong, 100 characters pass, 101 do not.
    const isValid = this.name !== '' && this.name.length <= NAME_MAX_LENGTH;
    this.markName(!isValid);
    return isValid;
  }

  @Event('input .js-phone-number')
  handleInputChange({ target: field }: JQuery.TriggeredEvent): void {
    // Reads `shown` and `number` as they were before this keystroke, so both must be used before
    // `shown` is replaced.
    const { text, caret } = retype(
      field.value,
      field.selectionStart,
      field.value.length < this.shown.length,
      this.number,
    );
    field.value = this.shown = text;
    // Writing the value moves the caret to the end, which would make typing in the middle of a
    // number impossible.
    field.setSelectionRange(caret, caret);
    this.options.onNumberChange();
  }

  @Event('input .js-phone-name')
  handleNameInput(): void {
    // Typing clears the mark without a new check; the next one comes with submitting.
    this.markName(false);
  }

  @Event('click .js-remove-number')
  removeNumber(): void {
    this.options.onRemove();
  }

  private markName(isWrong: boolean): void {
    this.$('.js-phone-name').toggleClass('main-field--error', isWrong).attr('aria-invalid', String(isWrong));
  }
}
