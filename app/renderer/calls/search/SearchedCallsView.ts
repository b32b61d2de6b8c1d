/*
 * Shows what a text finds in the call history, in three sections that follow the header's search.
 * The text arrives as searchString of the page's state, goes to the search model through request,
 * and comes back as hits in the model's collections, which showHits turns into rows. The rows map
 * is shared by the methods that draw, redraw and count rows, so the model is changed first and
 * showHits runs after it. Outcomes and visible rows are then passed on to headerHits.
 */
import type Backbone from 'backbone';
import { moveFocusByKey } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { asRecord } from '../../connection/session';
import { headerHits, type SearchOutcome, showOutcome } from '../../contacts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CALLS_SEARCH_TYPE, CHAT_TYPES } from '../../core/consts';
import { createI18nModule } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { getCallManager } from '../../records/calls';
import { searchResultsTranslations } from '../../records/chats';
import type { DeletedCalls } from '../events';
import { CallHistorySearchModel, FEW } from './CallHistorySearchModel';
import template from './callsSearchSectionsTemplate.hbs';
import { SearchedCallItemView } from './SearchedCallItemView';
import './SearchedCallsView.css';

/**
 * The action serves twice: it names the collection on the search model and ends the class of the
 * section's list. The type must equal the section's data-type, by which showHits finds it.
 */
const SECTIONS = [
  { title: 'contacts', action: 'users', type: CALLS_SEARCH_TYPE.USERS, target: 'user', chatType: CHAT_TYPES.PRIVATE },
  { title: 'groups', action: 'groups', type: CALLS_SEARCH_TYPE.GROUPS, target: 'room', chatType: CHAT_TYPES.ROOM },
  { title: 'phones', action: 'phones', type: CALLS_SEARCH_TYPE.PHONES, target: 'user', chatType: CHAT_TYPES.PRIVATE },
] as const;

const searchTexts = createI18nModule(searchResultsTranslations);

type PageState = Backbone.Model<{ isSearching: boolean; searchString?: string }>;

/** What the header's text finds among the calls, in place of their list: a few hits of each kind, or all of one. */
@View({ id: 'searched-calls', className: 'contacts' })
export class SearchedCallsView extends BaseView<undefined, { state: PageState }> {
  /**
   * Declared without emitting a field: Backbone's constructor calls initialize, and a real class
   * field would be reset to undefined after that.
   */
  declare private searchModel: CallHistorySearchModel;
  /** By hit. */
  declare private rows: Map<Backbone.Model, SearchedCallItemView>;

  initialize(): void {
    this.searchModel = new CallHistorySearchModel();
    this.rows = new Map();
    this.listenTo(this.options.state, { 'change:searchString': this.search, 'change:isSearching': this.toggleSidebar });
    this.listenTo(eventBus, APP_EVENTS.CALLHISTORY_DELETE, this.handleDeletedCalls);
    // During a call no other can be started.
    const conferences = getCallManager().conferenceCollection;
    // The microtask lets the current dispatch finish, so the rows are drawn from the state its
    // listeners leave behind.
    this.listenTo(conferences, 'update change:active', () => queueMicrotask(() => this.redrawRows()));
    this.toggleSidebar();
  }

  render(): this {
    const { t } = searchTexts();
    const sections = SECTIONS.map((section) => ({ ...section, title: t(section.title) }));
    const texts = { title: t('searching-results'), noConnection: t('no-connection-search-results') };
    this.$el.html(template({ ...texts, sections }));
    // The markup has just been replaced, so rows of an earlier drawing are dropped and the current
    // text is asked for again.
    this.search();
    return this;
  }

  search(): void {
    const searchStr = this.options.state.get('searchString');
    headerHits.show();
    this.searchModel.clear();
    this.showHits();
    if (searchStr) this.request({ searchStr });
  }

  @Event('click .js-search-all')
  searchAll({ currentTarget }: JQuery.ClickEvent): void {
    // The attribute is a string, while showHits compares searchType with ===, hence the number.
    this.request({ searchType: Number(currentTarget.closest('.js-search-section').dataset.type) });
    this.showHits();
  }

  @Event('click .js-hide-all')
  collapseAll(): void {
    this.searchModel.collapse();
    this.showHits();
    // No request runs here that would report an outcome.
    this.showOutcome('answered');
  }

  @Event('click .js-search-retry')
  tryAgain(): void {
    this.request({});
  }

  @Event('keydown')
  handleKey(event: JQuery.KeyDownEvent): void {
    moveFocusByKey(event, this.shownRows, 'vertical');
  }

  remove(options?: unknown): this {
    headerHits.show();
    // Emptying the model lets showHits take down the row views one by one before the element
    // itself goes.
    this.searchModel.clear();
    this.showHits();
    return super.remove(options);
  }

  private toggleSidebar(): void {
    this.el.hidden = !this.options.state.get('isSearching');
  }

  private request(wish: { searchStr?: string; searchType?: number }): void {
    // Comes before the search, so that an outcome, however soon it arrives, is shown last.
    this.showOutcome('pending');
    this.searchModel.search(wish, (outcome) => {
      this.showHits();
      this.showOutcome(outcome);
    });
  }

  /** Without a payload the whole history is gone: what was never called stays. */
  private handleDeletedCalls(notice?: DeletedCalls): void {
    for (const { action } of SECTIONS) {
      const hits = this.searchModel[action];
      // With ids ['call2'] the hit whose callhistory_docs has the _id 'call2' goes; without a
      // notice, each hit that has such an _id. They are gathered first, so the collection is not
      // changed while it is walked.
      const gone = hits.filter((hit) => {
        const { _id } = asRecord(hit.get('callhistory_docs'));
        return Boolean(_id) && (!notice || Boolean(notice.ids?.includes(_id as string)));
      });
      hits.remove(gone);
    }
    this.showHits();
  }

  /** A hit that stays keeps its row. */
  private showHits(): void {
    const { searchModel, rows } = this;
    const searchType = searchModel.get('searchType');
    const hits = new Set<Backbone.Model>(SECTIONS.flatMap(({ action }) => searchModel[action].models));
    for (const [hit, row] of rows) {
      if (hits.has(hit)) continue;
      row.remove();
      // Deleting the current entry of a Map does not disturb the iteration over the others.
      rows.delete(hit);
    }
    for (const { action, type, target, chatType } of SECTIONS) {
      const [list] = this.$(`.js-search-result-${action}`);
      for (const model of searchModel[action].models) {
        if (rows.has(model)) continue;
        const row = new SearchedCallItemView({ model, searchModel, target, chatType });
        rows.set(model, row);
        list?.append(row.render().el);
      }
      const isExpanded = searchType === type;
      // With searchType USERS, groups and phones are hidden even if they hold hits; with CUSTOM
      // each section that has hits is shown.
      const isShown = searchModel[action].length > 0 && (isExpanded || searchType === CALLS_SEARCH_TYPE.CUSTOM);
      const $section = this.$(`.js-search-section[data-type="${type}"]`).prop('hidden', !isShown);
      $section.find('.js-search-all').prop('hidden', isExpanded || searchModel[action].length < FEW);
      $section.find('.js-hide-all').prop('hidden', !isExpanded);
    }
  }

  private redrawRows(): void {
    for (const row of this.rows.values()) row.render();
  }

  private get shownRows(): HTMLElement[] {
    return this.$('.search-result:not([hidden]) .contacts-list__item').toArray();
  }

  private showOutcome(outcome: SearchOutcome): void {
    // The bare name is the imported function, not this method. The size also counts rows in hidden
    // sections.
    showOutcome(this.$el, outcome, this.rows.size > 0);
    headerHits.show(this.searchModel.get('searchStr'), this.shownRows, outcome === 'answered');
  }
}
