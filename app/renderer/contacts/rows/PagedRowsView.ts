import type Backbone from 'backbone';
import { listPreloaderItemTemplate } from '../../components/controls/list-loader';
import { type Order, type Row, RowWindow } from '../../components/row-window';
import { BaseView, redrawEachDay, View } from '../../components/view';
import { offlineManager } from '../../connection/offline';
import { Event } from '../../core/mvc';
import type { PagedCollection } from '../../records/living';
import template from './PagedRowsView.hbs';
import './sidebar.css';

interface PagedRows<Item> {
  order: Order<Item>;
  createRow(item: Item): Row;
  /** `isWished` when the user has asked for it. */
  fetchNextPage(isWished: boolean): unknown;
  hasReachedEnd(): boolean;
  texts: { title: string; noRows: string; pageFailed: string; tryAgain: string };
  listClass?: string;
}

/**
 * The part of a sidebar that scrolls: the rows near the view, a loader while a page is on its way, and another try when
 * it has failed. Paging goes on while the end is in sight.
 */
@View()
export class PagedRowsView<Item extends Backbone.Model> extends BaseView<undefined, PagedRows<Item>> {
  declare collection: PagedCollection<Item>;
  declare private rows?: RowWindow<Item>;
  declare private hasPageCome?: boolean;

  initialize(): void {
    this.listenTo(this.collection, {
      'update reset reorder': this.showOrder,
      'change:isFetching': this.handleFetching,
      // Several may go at once.
      remove: () => queueMicrotask(() => this.fillView()),
      // The records' own requests are heard here too.
      sync: (source: unknown) => {
        this.hasPageCome ||= source === this.collection;
      },
    });
    redrawEachDay(this, () => this.renderRows());
  }

  render(): this {
    const { order, createRow, texts, listClass } = this.options;
    this.el.innerHTML = template({ ...texts, listClass });
    const list = this.el.querySelector('.js-rows') as HTMLElement;
    this.rows = new RowWindow(this.el, list, order, createRow, () => this.fetchNextPage(false));
    this.showOrder();
    return this;
  }

  renderRows(): void {
    this.rows?.renderRows();
  }

  @Event('click .js-retry')
  tryAgain(): void {
    this.fetchNextPage(true);
  }

  remove(options?: unknown): this {
    this.rows?.remove();
    this.rows = undefined;
    return super.remove(options);
  }

  private fetchNextPage(isWished: boolean): void {
    if (!offlineManager.showStatus) this.options.fetchNextPage(isWished);
  }

  private showOrder(): void {
    this.rows?.update();
    this.$('.js-no-rows').prop('hidden', this.collection.length > 0 || !this.options.hasReachedEnd());
  }

  private handleFetching(isFetching: boolean): void {
    if (isFetching) this.hasPageCome = false;
    else this.showOrder();
    this.$('.js-loading').html(isFetching ? listPreloaderItemTemplate({}) : '');
    this.$('.js-page-failed').prop('hidden', isFetching || this.hasPageCome || offlineManager.showStatus);
    if (this.hasPageCome) queueMicrotask(() => this.fillView());
  }

  /** A window that is taller than the pages so far is never scrolled. */
  private fillView(): void {
    if (this.rows?.isEndInSight) this.fetchNextPage(false);
  }
}
