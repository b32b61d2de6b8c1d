/*
 * Draws the model's crumbs as a list and cuts the path at the crumb that the user chooses.
 * Collapsing concerns the page alone: the model keeps the whole path, and positions are taken from
 * it and not from the visible elements.
 */
import { Event } from '../../../core/mvc';
import { takeFocus } from '../../focus';
import { BaseView, controlText, View } from '../../view';
import { BREADCRUMB_TYPES, type BreadCrumbsModel, type Breadcrumb } from './BreadCrumbsModel';
import crumbTemplate from './Breadcrumb.hbs';
import './BreadcrumbComponent.css';

const MAX_UNCOLLAPSED = 5;

/** A path of crumbs; a long one shows only its ends until the user asks for all of it. */
@View({ tagName: 'ul', className: 'component-ui component-ui__breadcrumb-list' })
export class BreadcrumbComponent extends BaseView<BreadCrumbsModel> {
  @Event('click .js-show-full-path')
  handleShowFullPath(): void {
    this.$el.empty();
    this.appendCrumbs(this.model.items);
    // Emptying the list took away the clicked element, so the focus moves to the second link of
    // the full path.
    takeFocus(this.$('.js-breadcrumb-link')[1]);
  }

  @Event('click .js-breadcrumb-link')
  handleSelectCrumb(event: JQuery.TriggeredEvent): void {
    if (this.model.type === BREADCRUMB_TYPES.INDICATION) return;
    const $crumb = this.$(event.currentTarget).closest('[data-id]');
    const id = $crumb.attr('data-id') ?? '';
    const position = this.model.indexOfCrumb(id);
    // The collapsing entry has an id of its own that the model doesn't hold, so it ends here.
    if (position < 0) return;

    $crumb.nextAll().remove();
    this.model.removeItems(0, position + 1);
    this.model.selectBreadcrumb(id);
  }

  addItems(crumbs: Breadcrumb[]): void {
    this.model.items = [...this.model.items, ...crumbs];
    // Only the new crumbs are drawn, which leaves a collapsed path collapsed.
    this.appendCrumbs(crumbs);
  }

  render(): this {
    const { items } = this.model;
    const fullPath = { id: `_${this.cid}`, value: controlText('showFullPath'), isFullPath: true };
    this.$el.empty();
    // Six crumbs lose the middle four to the one entry and show three; five are shown whole.
    this.appendCrumbs(items.length > MAX_UNCOLLAPSED ? items.toSpliced(1, items.length - 2, fullPath) : items);
    return this;
  }

  private appendCrumbs(crumbs: Breadcrumb[]): void {
    this.$el.append(crumbs.map((crumb) => crumbTemplate({ ...crumb, type: this.model.type })).join(''));
  }
}
