/*
 * Shows how many entries are selected and offers actions on them, following a collection that the
 * model hands in. Adding, removing or resetting entries rewrites the count and toggles classes,
 * without drawing the buttons again. The bar and the menu behind the more button work from the
 * same `items`.
 */
import { Event, ViewChild } from '../../../core/mvc';
import { ContextMenuComponent, ContextMenuModel } from '../../context-menu';
import { BaseView, controlText, View } from '../../view';
import template from './ToolbarComponent.hbs';
import type { ToolbarModel } from './ToolbarModel';
import './ToolbarComponent.css';

/** The bar of a list in selection mode: how many entries are selected, and what can be done with them. */
@View({ className: 'component-ui__toolbar toolbar', attributes: { role: 'toolbar' } })
export class ToolbarComponent extends BaseView<ToolbarModel> {
  @ViewChild('.js-toolbar-count') private readonly $count!: JQuery;
  @ViewChild('.js-toolbar-more') private readonly $more!: JQuery;

  initialize(): void {
    this.listenTo(this.model.selectedCollection, 'add remove reset', this.showSelection);
  }

  @Event('click .js-select-item')
  handleAction(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    // Data attributes are strings, so `option` is compared as text. An item without an `action`
    // does nothing.
    this.model.items.find((item) => String(item.option) === event.currentTarget.dataset.option)?.action?.();
  }

  @Event('click .js-toolbar-cancel')
  handleCancel(): void {
    this.model.handleResetCollection();
  }

  @Event('click .js-toolbar-more')
  handleMore({ clientX, clientY }: JQuery.TriggeredEvent): void {
    const { items } = this.model;
    const model = new ContextMenuModel({ items, $targetEl: this.$more, cursorPosition: { clientX, clientY } });
    // The menu is registered as a subview, so that removing the toolbar closes it too.
    this.registerSubview('contextView', new ContextMenuComponent({ model }).open());
  }

  render(): this {
    this.$el.html(template({ items: this.model.items, moreLabel: controlText('more') }));
    // The fresh markup knows nothing of the selection, so the count and the hidden classes are set
    // again.
    this.showSelection();
    return this;
  }

  private showSelection(): void {
    const count = this.model.selectedCollection.length;
    // Two selected photos read "2 photos". With none selected the text is emptied and both the
    // actions and the more button are hidden.
    this.$count.text(count > 0 ? this.model.getValueByCount(count) : '');
    this.$('.js-action-list').toggleClass('toolbar__action-list--hidden', count === 0);
    this.$more.toggleClass('toolbar__more--hidden', count === 0);
  }
}
