import { Event, ListenToModel, ViewChild } from '../../../core/mvc';
import { BaseView, View } from '../../view';
import template from './SliderRangeComponent.hbs';
import type { SliderRangeModel } from './SliderRangeModel';
import '../controls.css';
import './SliderRangeComponent.css';

/** A titled percentage slider. Raises "selected" with the new value whenever it changes. */
@View({ className: 'settings-list__item select-wrapper' })
export class SliderRangeComponent extends BaseView<SliderRangeModel> {
  @ViewChild('.slider-range__input') private readonly $input!: JQuery<HTMLInputElement>;

  @Event('input .slider-range__input')
  handleInput(): void {
    this.model.value = Math.round(Number(this.$input.val()));
  }

  @ListenToModel('change:value')
  onChangeValue(): void {
    this.showValue();
    this.trigger('selected', this.model.value);
  }

  /** As if the user had moved it there. Zero stands for "no value". */
  manualSetValue(value?: number | null): void {
    if (!value) return;
    this.$input.val(value);
    this.handleInput();
  }

  render(): this {
    // Two sliders share the badge settings, and each label must lead to its own.
    this.$el.html(template({ ...this.model.toJSON(), inputId: `slider-range-${this.cid}` }));
    this.showValue();
    return this;
  }

  private showValue(): void {
    const { min, max, value } = this.model.attributes;
    this.$input.val(value).css('--filled', `${((value - min) / (max - min)) * 100}%`);
    this.$('.slider-range__value').text(`${Math.round(value)}%`);
  }
}
