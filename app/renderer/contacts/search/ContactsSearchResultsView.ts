/*
 * Shows the people who match the header's text and adds further pages as the user scrolls. A
 * change of the text runs `search`, which drops the old request, the rows and the model's state
 * before it asks for the first page. Once a page is drawn, an observer watches the anchor in the
 * list and asks for the next page when it comes into sight. Pages are appended, so the subviews,
 * keyed by the person's id, tell who is already listed. `showOutcome` runs at the stages of a
 * request and keeps the notices and the header's hits in step with the rows.
 */
import { moveFocusByKey } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { wasAborted } from '../../connection/rest';
import { SEARCH_SIZE, SEARCH_TYPE } from '../../core/consts';
import { createI18nModule } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { GlobalSearchModel, searchResultsTranslations } from '../../records/chats';
import { followSearches, type SearchState } from '../rows/followSearches';
import { ContactsSearchItemView } from './ContactsSearchItemView';
import { headerHits } from './headerHits';
import { type SearchOutcome, showOutcome } from './showOutcome';
import sidebarSearchResultsTemplate from './sidebarSearchResultsTemplate.hbs';

const searchTexts = createI18nModule(searchResultsTranslations);

/** The people found for the header's text, in place of the contacts. The model holds only the latest page. */
@View({ className: 'contacts' })
export class ContactsSearchResultsView extends BaseView<undefined, { state: SearchState }> {
  declare private searchModel: GlobalSearchModel;
  declare private observer: IntersectionObserver;
  declare private stopFollowingSearches: () => void;

  initialize(): void {
    this.searchModel = new GlobalSearchModel();
    // Entries come in the order in which they were noted, so the last one tells the latest state
    // when several arrive together.
    this.observer = new IntersectionObserver((entries) => entries.at(-1)?.isIntersecting && this.fetchNextPage(), {
      threshold: 0.5,
    });
    this.listenTo(this.options.state, 'change:searchString', this.search);
    this.stopFollowingSearches = followSearches(this.options.state, (shown) => {
      this.el.hidden = shown !== 'results';
    });
  }

  render(): this {
    const { t } = searchTexts();
    const texts = { searchResults: t('searching-results'), noConnection: t('no-connection-search-results') };
    this.$el.html(sidebarSearchResultsTemplate(texts));
    this.search();
    return this;
  }

  search(): void {
    const searchStr = this.options.state.get('searchString');
    // With the rows gone the anchor may slide into sight, so it stays unwatched until `showPage`
    // has drawn a page.
    this.observer.disconnect();
    this.searchModel.abortRequest();
    headerHits.show();
    this.removeSubviews();
    this.searchModel.clear().resetPage().set({ searchType: SEARCH_TYPE.USERS, searchSize: SEARCH_SIZE.maxNumber });
    // An empty text asks for nothing and leaves the list empty.
    if (searchStr) this.fetchPage(searchStr);
  }

  @Event('click .js-search-retry')
  tryAgain(): void {
    if (this.searchModel.users.length > 0) this.fetchNextPage();
    else this.fetchPage();
  }

  @Event('keydown')
  handleKey(event: JQuery.KeyDownEvent): void {
    moveFocusByKey(event, this.$('.contacts-list__item').toArray(), 'vertical');
  }

  remove(options?: unknown): this {
    this.stopFollowingSearches();
    this.observer.disconnect();
    // `headerHits` is shared by the sidebar's panels. Left in it, rows removed here could still be
    // marked and clicked by Enter.
    headerHits.show();
    this.searchModel.release();
    return super.remove(options);
  }

  private fetchNextPage(): void {
    // The anchor may be reported again while a page is on its way. Without this check the page
    // number would go up a second time for the same scroll.
    if (this.searchModel.isFetching || this.searchModel.isReachedToEnd) return;
    this.searchModel.incrementPage();
    this.fetchPage();
  }

  private fetchPage(searchStr?: string): void {
    this.showOutcome('pending');
    this.searchModel.fetch({
      searchStr,
      success: () => this.showPage(),
      // An aborted request has been replaced or is no longer wanted, so it must not put a failure
      // over what came after it.
      error: (_model, failure) => wasAborted(failure) || this.showOutcome('failed'),
      onLost: () => this.showOutcome('lost'),
    });
  }

  private showPage(): void {
    const { searchModel } = this;
    const $list = this.$('.js-search-result-users');
    for (const model of searchModel.users.models) {
      // A page repeats a person when a newcomer has shifted it meanwhile.
      if (this.getSubview(String(model.id))) continue;
      const row = new ContactsSearchItemView({ model, searchModel });
      this.setSubview(String(model.id), row);
      $list.append(row.render().el);
    }
    // This must follow the appending, because `showOutcome` counts the rows that are in the panel
    // at that moment.
    this.showOutcome('answered');
    // Only a new observation reports an end that has stayed in sight.
    this.observer.disconnect();
    for (const anchor of this.$('.js-observer-anchor')) this.observer.observe(anchor);
  }

  private showOutcome(outcome: SearchOutcome): void {
    // Taken from the panel and not from the model, so earlier pages count too: if the second page
    // fails, the rows of the first remain hits for the keyboard.
    const rows = this.$('.contacts-list__item').toArray();
    showOutcome(this.$el, outcome, rows.length > 0);
    headerHits.show(this.options.state.get('searchString'), rows, outcome === 'answered');
  }
}
