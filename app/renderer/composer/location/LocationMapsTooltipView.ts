/*
 * Renders a small hint whose text opens and closes at a click on its toggle button.
 */
import { BaseView, View } from '../../components/view';
import { Event } from '../../core/mvc';
import template from './LocationMapsTooltipView.hbs';
import { mapTexts } from './mapTexts';

/** Whose map this is, on demand. */
@View({ className: 'location-maps-tooltip' })
export class LocationMapsTooltipView extends BaseView {
  render(): this {
    this.el.innerHTML = template({ label: mapTexts().t('about-map') });
    return this;
  }

  @Event('click .js-hint-toggle')
  toggle(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    event.stopPropagation();
    const $text = this.$('.location-maps-tooltip__text');
    // This is read before the change: a text hidden until now gives true, so it is shown and
    // aria-expanded becomes "true".
    const isOpen = $text.prop('hidden');
    $text.prop('hidden', !isOpen);
    event.currentTarget.ariaExpanded = String(isOpen);
  }
}
