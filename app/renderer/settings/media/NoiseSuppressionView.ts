/*
 * Offers a checkbox for noise suppression where that is supported. It starts from the saved
 * setting, and a change is passed on as an event, so that storing it is left to whoever listens.
 */
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { BaseView, View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { isNoiseSuppressionSupported } from '../../records/settings';
import template from './NoiseSuppressionView.hbs';

/** Raises "toggle:RNNoiseSuppression" with the new state. */
@View({ className: 'settings-list__noise-suppression' })
export class NoiseSuppressionView extends BaseView<undefined> {
  initialize(): void {
    const model = new CheckboxInputModel({
      viewValue: localizationManager.get('RNNoise-suppression'),
      value: 'select-noise-suppression',
      isChecked: injector.get('settings.model').media.RNNoiseSuppression,
    });
    const checkbox = new CheckboxComponent({ model });
    this.registerSubview('checkbox', checkbox);
    // Raised again on this view, so a listener need not know the checkbox inside.
    this.listenTo(checkbox, 'checked', (isOn: boolean) => this.trigger('toggle:RNNoiseSuppression', isOn));
  }

  render(): this {
    const isSupported = isNoiseSuppressionSupported();
    this.$el.html(template({ isSupported }));
    // The checkbox exists in any case, but without support it is not put into the page.
    if (isSupported) this.renderSubview('checkbox');
    return this;
  }
}
