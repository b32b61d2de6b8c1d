/*
 * Shows the microphone's level in a meter element. Rendering looks the element up once, and later
 * changes of the model move it without a redraw.
 */
import { BaseView, View } from '../../components/view';
import { ListenToModel } from '../../core/mvc';
import { settingsTexts } from '../settingsTexts';
import type { MicrophoneMeterModel } from './MicrophoneMeterModel';
import template from './MicrophoneMeterView.hbs';

@View({ className: 'settings-list__microphone-meter' })
export class MicrophoneMeterView extends BaseView<MicrophoneMeterModel> {
  declare private meter?: HTMLMeterElement;

  render(): this {
    this.$el.html(template({ label: settingsTexts().t('level') }));
    this.meter = this.el.querySelector('meter') ?? undefined;
    return this;
  }

  @ListenToModel('change:value')
  showLevel(): void {
    // Levels that come before the first render are dropped. The model holds text such as "0.25",
    // the element takes a number.
    if (this.meter) this.meter.value = Number(this.model.get('value'));
  }
}
