/*
 * Draws a checkbox in a label and turns a click into a change of the model. The handler stops the
 * browser's own toggle, lets the model change, raises the event and then renders, so what is shown
 * comes from the model. A separate `checkboxModel` may take the toggle, while the view goes on
 * drawing its own.
 */
import { Event } from '../../../core/mvc';
import { keepFocus } from '../../focus';
import { BaseView, controlText, View } from '../../view';
import checkboxTemplate from './CheckboxComponent.hbs';
import type { CheckboxInputModel } from './CheckboxInputModel';
import '../controls.css';

interface CheckboxOptions {
  isLikeRadio?: boolean;
  /** The model that a click toggles, when it is not the one shown. */
  checkboxModel?: { isChecked: boolean; checked(index: number): void };
  $parentEl?: JQuery;
}

/** Raises "checked" with the new state and its own index after every click. */
@View({ tagName: 'label', className: 'checkbox__label component-ui component-ui__label js-change-input' })
export class CheckboxComponent extends BaseView<CheckboxInputModel, CheckboxOptions> {
  initialize(): void {
    // An element that isn't attached yet has no parent, so this may be an empty set, on which
    // `toggleClass` in `render` does nothing.
    this.options.$parentEl ??= this.$el.parent();
    this.listenTo(this.model, 'destroy', () => this.remove());
  }

  @Event('click')
  onSelectedItem(event: JQuery.TriggeredEvent): void {
    // Otherwise a click on the label's text would make the browser click the input as well, and
    // that second click would bubble up to this handler.
    event.preventDefault();
    event.stopPropagation();
    if (this.model.get('isDisabled')) return;

    const index = Number(this.$el.attr('index') ?? 0);
    const checkboxModel: NonNullable<CheckboxOptions['checkboxModel']> = this.options.checkboxModel ?? this.model;
    checkboxModel.checked(index);
    this.trigger('checked', checkboxModel.isChecked, index);
    this.render();
  }

  /** Silent: neither the callback nor "checked". */
  setCheck(isChecked: boolean): void {
    this.model.isChecked = isChecked;
    this.$('.js-toggle-state').prop('checked', isChecked);
  }

  setDisabled(isDisabled: boolean): void {
    this.model.set({ isDisabled });
    this.$('.js-toggle-state').prop('disabled', isDisabled);
    this.$el.toggleClass('component-ui__checkbox--disabled', isDisabled);
  }

  handleRemove(): void {
    this.model.destroy();
  }

  prepareData(): object {
    return { ...this.model.toJSON(), isLikeRadio: this.options.isLikeRadio, hiddenLabel: controlText('select') };
  }

  render(): this {
    // The new markup replaces the input that may hold the focus, and the keyboard must go on
    // working after a toggle.
    keepFocus(this.el, () => this.$el.html(checkboxTemplate(this.prepareData())));
    this.options.$parentEl?.toggleClass('component-ui__checkbox--select', Boolean(this.options.isLikeRadio));
    if (this.model.textColor) this.$('.js-checkbox-value').css('color', asColor(this.model.textColor));
    // The model's `toJSON` leaves `isDisabled` out, so the fresh input has to be disabled again
    // after each render.
    if (this.model.get('isDisabled')) this.setDisabled(true);
    return this;
  }
}

/**
 * A custom property gets wrapped, `--accent` to `var(--accent)`; any other colour passes
 * unchanged.
 */
const asColor = (color: string) => (color.startsWith('--') ? `var(${color})` : color);
