/*
 * Draws a one-line input and keeps the typed text in two places, the view's own field and the
 * model's attribute. Each input event runs the text through the model's rule, stores the result
 * even when the rule is broken, and shows or clears the message. The button for the default stores
 * its text the same way, but without asking the rule.
 */
import { Event, ViewChild } from '../../../core/mvc';
import { BaseView, View } from '../../view';
import template from './FieldComponent.hbs';
import type { FieldModel } from './FieldModel';
import './FieldComponent.css';

/** A one-line text field with an error line; its model judges what is typed. */
@View({ className: 'component-ui component-ui__field' })
export class FieldComponent extends BaseView<FieldModel> {
  @ViewChild('.js-field') private readonly $input!: JQuery<HTMLInputElement>;
  declare private value?: string;

  @Event('input .js-field')
  handleInput(): void {
    const { value, errorMessage } = this.model.validate(this.readInput());
    this.keepValue(value);
    this.toggleError(errorMessage);
  }

  @Event('click .js-fill-by-default')
  handleFillByDefault(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const text = this.model.getDefaultValue();
    this.setFieldValue(text);
    // Has to follow setFieldValue, which drops the kept text.
    this.keepValue(text);
    this.toggleError('');
  }

  getFieldValue(): string {
    // Nothing is kept before the first input event or after setFieldValue, so the input itself is
    // read then, trimmed.
    return this.value || this.readInput();
  }

  setFieldValue(text: string): void {
    this.$input.val(text);
    // What was typed before is no longer on screen, and must not be handed out.
    this.value = undefined;
  }

  toggleError(message?: string | null): void {
    this.$input.toggleClass('main-field--error', Boolean(message)).attr('aria-invalid', String(Boolean(message)));
    this.$('.js-field-error').text(message ?? '');
  }

  render(): this {
    this.$el.html(template({ ...this.model.toJSON(), id: this.cid }));
    return this;
  }

  private readInput(): string {
    return (this.$input.val() ?? '').trim();
  }

  private keepValue(value: string): void {
    this.value = value;
    this.model.set({ value });
  }
}
