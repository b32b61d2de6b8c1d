/*
 * Draws the themes as a list and turns a click into a change of the model. The click handler does
 * no more than write the value; the model's change event then announces it and redraws the list,
 * so a value set from elsewhere takes the same path.
 */
import type Backbone from 'backbone';
import { Theme } from '../../../shared/records';
import { keepFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import { Event, ListenToModel } from '../../core/mvc';
import template from './ThemesListView.hbs';
import './ThemesListView.css';

/** Each theme as a small chat in its own colours. Raises "selected" with the theme that the user chooses. */
@View({ tagName: 'ul', className: 'themes-list' })
export class ThemesListView extends BaseView<Backbone.Model<{ value: Theme }>> {
  render(): this {
    const themes = Object.values(Theme).map((theme) => ({
      theme,
      name: localizationManager.get(theme),
      active: theme === this.model.get('value'),
    }));
    keepFocus(this.el, () => this.$el.html(template({ themes })));
    return this;
  }

  @Event('click .js-select-theme')
  select({ currentTarget }: JQuery.ClickEvent): void {
    // Backbone raises change:value only when the value differs, so a click on the active theme
    // does nothing.
    this.model.set({ value: currentTarget.dataset.value });
  }

  @ListenToModel('change:value')
  onChangeValue(): void {
    this.trigger('selected', this.model.get('value'));
    this.render();
  }
}
