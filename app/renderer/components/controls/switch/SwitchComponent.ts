/*
 * Ties a checkbox to its model in both directions. A flip by the user goes through the model's
 * toggle, which sets the value and then calls the owner, while setCheck only sets the value. In
 * both cases a changed value puts the box in position.
 */
import { Event, ListenToModel } from '../../../core/mvc';
import { BaseView, View } from '../../view';
import template from './SwitchComponent.hbs';
import type { SwitchInputModel } from './SwitchInputModel';
import '../controls.css';
import './SwitchComponent.css';

/** A titled on/off switch. Only the user's own flip calls `onToggle`. */
@View({ tagName: 'label', className: 'component-ui component-ui__label component-ui__switch' })
export class SwitchComponent extends BaseView<SwitchInputModel> {
  initialize(): void {
    this.listenTo(this.model, 'destroy', () => this.remove());
  }

  @Event('change .js-switch')
  handleToggle(event: JQuery.TriggeredEvent): void {
    this.model.toggle(event.currentTarget.checked);
  }

  @ListenToModel('change:checked')
  showPosition(): void {
    // Setting the property by script fires no "change" in the browser, so this does not come back
    // as a flip.
    this.$('.js-switch').prop('checked', Boolean(this.model.checked));
  }

  setCheck(checked: boolean): void {
    this.model.checked = checked;
  }

  handleRemove(): void {
    // The view goes by way of the model's "destroy", which initialize listens for.
    this.model.destroy();
  }

  render(): this {
    this.$el.html(template(this.model.toJSON()));
    return this;
  }
}
