/*
 * Shows a select's options in an overlay, holds the focus there once it is placed, and reports the
 * pick to the model by index. Enter and Space are turned into a click on the focused option, so
 * keys and pointer choose by one path, while Tab closes without choosing. When the overlay is
 * removed, the panel goes with it.
 */
import { Event } from '../../../core/mvc';
import { moveFocusByKey, trapFocus } from '../../focus';
import { type OverlayPlacement, OverlayView } from '../../overlay';
import { BaseView, View } from '../../view';
import type { SelectInputModel } from './SelectInputModel';
import template from './SelectPanelComponent.hbs';
import './select.css';

/** The open list of a select. It lives exactly as long as the overlay that carries it. */
@View({ tagName: 'ul', className: 'settings-list__select select-menu', attributes: { role: 'listbox' } })
export class SelectPanelComponent<Item = unknown> extends BaseView<
  SelectInputModel<Item>,
  { options: OverlayPlacement }
> {
  declare private releaseFocus?: () => void;

  @Event('click .js-select-item')
  handleSelectItem(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    // Closing comes first: a new value makes the select draw itself again, and it would reopen a
    // list that it still finds connected.
    this.remove();
    this.model.select(Number(event.currentTarget.getAttribute('index')));
  }

  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    if (moveFocusByKey(event, this.$('[role="option"]').get(), 'vertical')) return;
    if (event.key !== 'Enter' && event.key !== ' ' && event.key !== 'Tab') return;
    // Neither the dialog around the select nor the button that gets the focus back may act on this key.
    event.preventDefault();
    event.stopPropagation();
    if (event.key === 'Tab') this.remove();
    else event.target.click();
  }

  render(): this {
    const data = this.model.toJSON();
    this.$el.html(template(data)).attr('aria-label', data.title);

    const overlay = new OverlayView({ $elContainer: this.$el, options: this.options.options });
    this.registerSubview('overlay', overlay);
    // Both listeners are set before renderOverlay, so nothing that it raises at once is missed.
    this.listenToOnce(overlay, 'placed', () => {
      this.releaseFocus = trapFocus(this.el);
    });
    this.listenToOnce(overlay, 'remove', () => this.remove());
    overlay.renderOverlay();
    return this;
  }

  remove(options?: unknown): this {
    // Unset if the overlay was never placed.
    this.releaseFocus?.();
    return super.remove(options);
  }
}
