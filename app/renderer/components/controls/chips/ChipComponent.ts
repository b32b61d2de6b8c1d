/*
 * Shows one selected item as a chip with a name, an icon and a remove button. Removal by the
 * button and deselection elsewhere end in the same handler, which reports to the list's model
 * once. The icon takes a detour: a new status makes that model store an icon on the item, and the
 * item's change event draws it.
 */
import type Backbone from 'backbone';
import type { IconRecord } from '../../../../ui/icon';
import { injector } from '../../../core/injector';
import { Event, ListenToModel } from '../../../core/mvc';
import { BaseView, controlText, View } from '../../view';
import template from './ChipComponent.hbs';
import type { ChipModel } from './ChipModel';
import './chips.css';

function drawIcon({ iconType: name, iconNamespace: namespace, iconModification, iconClass }: IconRecord) {
  const context = { namespace, name, modification: iconModification, class: iconClass };
  // An icon that the registry doesn't have gives undefined, which `renderIcon` turns into empty
  // markup.
  return injector.get('icon.registry').get(name, namespace, context)?.string;
}

/** Lives as long as its item is selected. */
@View({ tagName: 'li', className: 'component-ui__chip chip' })
export class ChipComponent extends BaseView<Backbone.Model, { chipListModel: ChipModel }> {
  @Event('click .js-remove-chip')
  handleRemoveChip(): void {
    // The view goes first, so that it doesn't hear its own change and report a second time.
    this.remove();
    this.model.set('isSelected', false);
    this.options.chipListModel.removeItem(this.model);
  }

  @ListenToModel('change:isSelected')
  handleChangeSelection(): void {
    if (!this.model.get('isSelected')) this.handleRemoveChip();
  }

  @ListenToModel('change:status')
  updateIcon(): void {
    this.options.chipListModel.getItemIcon(this.model);
  }

  @ListenToModel('change:icon')
  renderIcon(): void {
    const icon: IconRecord | null = this.model.get('icon');
    this.$('.js-chip-icon').html((icon && drawIcon(icon)) ?? '');
  }

  render(): this {
    const { isBeforeIcon, isAfterIcon, getChipNote } = this.options.chipListModel;
    const value = this.model.get('name');
    // Missing parts are left out with their comma: "Ben" alone, or "Ben, Lawyer" with a note.
    const hint = [value, getChipNote?.(this.model)].filter(Boolean).join(', ');
    this.$el.html(
      template({ value, hint, isBeforeIcon, isAfterIcon, removeLabel: controlText('remove', { name: value }) }),
    );
    this.updateIcon();
    // Needed besides `updateIcon`: an item that already carries an equal icon raises no change on
    // a second render, and the new markup would stay without it.
    this.renderIcon();
    return this;
  }
}
