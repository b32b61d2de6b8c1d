/*
 * Draws a model's items as a group of radio buttons. A click only hands the row's index to the
 * model; if that changes the value, the model's change event raises "selected" and draws the list
 * again, so a value set by the owner takes the same path. New items redraw the list without
 * raising "selected".
 */
import { Event, ListenToModel } from '../../../core/mvc';
import { keepFocus } from '../../focus';
import { BaseView, View } from '../../view';
import radioListTemplate from './RadioComponent.hbs';
import type { RadioInputModel } from './RadioInputModel';
import '../controls.css';

/** Raises "selected" with the chosen item whenever the model's value changes. */
@View({ tagName: 'ul', className: 'component-ui component-ui__radio-list', attributes: { role: 'radiogroup' } })
export class RadioComponent<Item = unknown> extends BaseView<RadioInputModel<Item>> {
  @Event('click .js-change-input')
  onSelectedItem(event: JQuery.TriggeredEvent): void {
    this.model.select(Number(event.currentTarget.getAttribute('index')));
  }

  @ListenToModel('change:value')
  onChangeValue(): void {
    this.trigger('selected', this.model.value);
    this.render();
  }

  prepareData(): object {
    const { items, ...data } = this.model.toJSON();
    const { isLikeCheckbox } = data;
    // Every view has a cid of its own, which keeps the groups of two lists apart.
    return { ...data, groupName: this.cid, items: items.map((item) => ({ ...item, isLikeCheckbox })) };
  }

  @ListenToModel('change:items')
  render(): this {
    keepFocus(this.el, () => this.$el.html(radioListTemplate(this.prepareData())));
    this.$el.toggleClass('component-ui__radio-list--horizontally', Boolean(this.model.isHorizontally));
    return this;
  }
}
