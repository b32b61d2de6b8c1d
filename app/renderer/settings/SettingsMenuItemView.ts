import Backbone from 'backbone';
import { BaseView, View } from '../components/view';
import { Event, ListenToModel } from '../core/mvc';
import template from './SettingsMenuItemView.hbs';
import type { SettingsSection } from './sections';

export class SettingsEntry extends Backbone.Model<SettingsSection & { active: boolean }> {}

/** Raises "select" when the user chooses its section. */
@View({ tagName: 'li', className: 'settings-menu-list__item' })
export class SettingsMenuItemView extends BaseView<SettingsEntry> {
  @Event('click')
  handleClick(): void {
    this.trigger('select');
  }

  @ListenToModel('change:active')
  showActive(): void {
    const isActive = Boolean(this.model.get('active'));
    this.$el.toggleClass('settings-menu-list__item--active', isActive);
    this.$('button').attr('aria-current', String(isActive));
  }

  render(): this {
    const { type, title, description } = this.model.attributes;
    this.$el.html(template({ type, title, description }));
    this.showActive();
    return this;
  }
}
