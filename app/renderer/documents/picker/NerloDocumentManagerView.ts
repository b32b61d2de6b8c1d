/*
 * Draws the user's root folder as a list of names beneath a breadcrumb. Each render starts over
 * with the loading text and a new collection, whose 'sync' event then fills the list. Only one
 * page is requested, since nothing here calls `fetch` a second time.
 */
import $ from 'jquery';
import { BreadCrumbsModel, BreadcrumbComponent } from '../../components/controls/breadcrumbs';
import { BaseView, View } from '../../components/view';
import { createI18nModule } from '../../core/i18n';
import { DocumentDirectoryCollection } from './DocumentDirectoryCollection';
import template from './NerloDocumentManagerView.hbs';
import './NerloDocumentManagerView.css';

const pickerTexts = createI18nModule({
  root: { ru: 'Мои документы', en: 'My documents' },
  loading: { ru: 'Загрузка данных', en: 'Loading' },
});

/** The first page of the user's own folder in the cloud storage. */
@View({ className: 'nerloDocument-settings settings-list__content' })
export class NerloDocumentManagerView extends BaseView<undefined> {
  /**
   * The breadcrumb is created once, and each render draws the same one again. It holds the root
   * alone.
   */
  initialize(): void {
    this.registerSubview(
      'path',
      new BreadcrumbComponent({ model: new BreadCrumbsModel({ items: [{ id: 0, value: pickerTexts().t('root') }] }) }),
    );
  }

  render(): this {
    // The template goes in first because `html` replaces whatever the element held, which would
    // include a breadcrumb drawn earlier.
    this.$el.html(template({ loadingText: pickerTexts().t('loading') }));
    this.renderSubview('path');
    // Without this, a late answer to an earlier render would fill the new list with the old
    // collection's entries.
    if (this.collection) this.stopListening(this.collection);
    // A collection that has reached its end refuses to fetch, so rendering again needs a new one.
    this.collection = new DocumentDirectoryCollection();
    // Attached before the fetch, so that the answer can't be missed.
    this.listenTo(this.collection, 'sync', this.showEntries);
    this.collection.fetch();
    return this;
  }

  private showEntries(): void {
    // Names are set as text, so markup in a file's name is displayed and not interpreted.
    const rows = this.collection.map((entry) => $('<li>').text(entry.get('name') ?? ''));
    // Emptied before it is filled, so that a repeated 'sync' doesn't double the rows. With no rows
    // the list itself is hidden.
    this.$('.js-entries')
      .empty()
      .append(rows)
      .prop('hidden', rows.length === 0);
    this.$('.js-loading').prop('hidden', true);
  }
}
