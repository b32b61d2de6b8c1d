/*
 * Shows hits in the sidebar while a search is on and sums up for the user how the requests went. A
 * change of `searchString` resets the `SearchSection`s and starts one request in each, and they
 * report back through `handleSettled`. `expanded` is the state that steers the rest: it decides
 * whose outcomes count, which sections are closed and whether scrolling loads further pages. The
 * sections are made in `render`, so a search before it asks for nothing.
 */
import { moveFocusByKey } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { headerHits, showOutcome } from '../../contacts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { SEARCH_SIZE } from '../../core/consts';
import { deletedId, getSearchDialogMessageInitialized, MessageSearchStore } from '../../records/messages';
import type { PageState } from '../pageState';
import template from './chatsSearchResultsTemplate.hbs';
import { SEARCH_RESULT_LIST, SearchSection, searchTexts } from './SearchSection';
import './ChatsSearchView.css';

/** The hits for the header's search text, in place of the chat list: three of each kind, or all of one. */
@View({
  id: 'searched-contacts',
  className: 'contacts',
  events: {
    'click .js-search-all': 'searchAll',
    'click .js-hide-all': 'collapseAll',
    'click .js-search-retry': 'tryAgain',
    keydown: 'handleKey',
  },
})
export class ChatsSearchView extends BaseView<undefined, { state: PageState }> {
  /**
   * `declare` emits no field, so nothing overwrites what `initialize` assigns while the base
   * constructor is still running.
   */
  declare private sections: SearchSection[];
  declare private expanded?: SearchSection;
  declare private intersectionObserver?: IntersectionObserver;
  declare private stopFollowingChatSearch: () => void;

  initialize(): void {
    this.sections = [];
    this.listenTo(this.options.state, { 'change:searchString': this.search, 'change:isSearching': this.toggleSidebar });
    this.listenTo(eventBus, {
      [APP_EVENTS.DELETE_ROOM]: this.removeGone,
      [APP_EVENTS.DELETE_MESSAGE]: (deletion) => this.removeGone({ _id: deletedId(deletion) }),
    });
    // `stopListening` does not know this subscription, so `remove` has to end it by hand.
    this.stopFollowingChatSearch = MessageSearchStore.subscribe(
      ({ isInitialized }) => isInitialized,
      () => this.toggleSidebar(),
    );
    this.toggleSidebar();
  }

  render(): this {
    const { t } = searchTexts();
    // Earlier sections have to cancel their requests and drop their rows before the markup below
    // replaces their elements.
    this.releaseSections();
    this.$el.html(template({ searchResults: t('searching-results'), noConnection: t('no-connection-search-results') }));
    this.sections = SEARCH_RESULT_LIST.map((kind) => {
      const el = this.el.querySelector(`.js-${kind.action}-list`) as HTMLElement;
      // The callback may name `section` before it is assigned, because the constructor only stores
      // it and calls it after a request.
      const section = new SearchSection(kind, el, () => this.handleSettled(section));
      return section;
    });
    return this;
  }

  toggleSidebar(): void {
    this.el.hidden = !this.options.state.get('isSearching') || getSearchDialogMessageInitialized();
  }

  search(): void {
    this.expand(undefined);
    headerHits.show();
    // Resetting comes before the check for an empty text, so clearing the search field also
    // cancels requests and removes the old rows.
    for (const section of this.sections) section.reset();
    if (!this.searchString) return;
    for (const section of this.sections) section.loadFirstPage(this.searchString, SEARCH_SIZE.minNumber);
    this.showOutcome();
  }

  searchAll({ currentTarget }: JQuery.ClickEvent): void {
    const section = this.sections.find(({ el }) => el.contains(currentTarget));
    // Expanding first makes this section the only one in `asked`, so `showOutcome` below reports
    // its new request and not the others'.
    this.expand(section);
    section?.loadFirstPage(this.searchString, SEARCH_SIZE.maxNumber);
    this.showOutcome();
  }

  tryAgain(): void {
    for (const section of this.asked) section.tryAgain();
    this.showOutcome();
  }

  collapseAll(): void {
    // Kept in a constant because `expand(undefined)` clears the field, and this section still has
    // to go back to its short list.
    const section = this.expanded;
    this.expand(undefined);
    section?.loadFirstPage(this.searchString, SEARCH_SIZE.minNumber);
    this.showOutcome();
  }

  removeGone(gone?: { _id?: string; roomID?: string }): void {
    if (!gone) return;
    for (const section of this.sections) section.removeGone(gone);
    // Its link has gone with its last row, and nothing else would bring the other sections back.
    if (this.expanded?.el.hidden) this.collapseAll();
    else this.showOutcome();
  }

  handleKey(event: JQuery.KeyDownEvent): void {
    moveFocusByKey(event, this.rows, 'vertical');
  }

  remove(options?: unknown): this {
    this.stopFollowingChatSearch();
    this.releaseSections();
    return super.remove(options);
  }

  private get searchString(): string {
    return this.options.state.get('searchString') ?? '';
  }

  private expand(section: SearchSection | undefined): void {
    this.removeObserver();
    // The old link is reset before the new one is set, so expanding the same section twice still
    // ends as expanded.
    this.expanded?.showExpanded(false);
    section?.showExpanded(true);
    this.expanded = section;
    // With the users expanded, the other sections close. With `undefined` none is closed, though
    // those without rows stay hidden.
    for (const other of this.sections) other.setClosed(Boolean(section) && other !== section);
    this.$('.js-search-scroll').scrollTop(0);
  }

  private handleSettled(section: SearchSection): void {
    // While one section is expanded, a late answer to another still fills that one's rows but
    // changes neither the outcome nor the observer.
    if (!this.asked.includes(section)) return;
    this.showOutcome();
    if (this.expanded && section.outcome === 'answered') this.initObserver(section);
  }

  /** Made anew after each page, because only a new observer reports an end that has stayed in sight. */
  private initObserver(section: SearchSection): void {
    this.removeObserver();
    this.intersectionObserver = new IntersectionObserver(
      (entries) => {
        // The last entry is the latest state of the anchor. `hasMore` is false during a request,
        // so scrolling cannot start a second one.
        if (!entries.at(-1)?.isIntersecting || !section.hasMore) return;
        section.loadNextPage();
        this.showOutcome();
      },
      { threshold: 0.5 },
    );
    for (const anchor of this.$('.js-observer-anchor')) this.intersectionObserver.observe(anchor);
  }

  private removeObserver(): void {
    this.intersectionObserver?.disconnect();
    this.intersectionObserver = undefined;
  }

  private get rows(): HTMLElement[] {
    return this.$('.search-result:not([hidden]) .contacts-list__item').toArray();
  }

  /** Whose answers the user waits for. */
  private get asked(): SearchSection[] {
    return this.expanded ? [this.expanded] : this.sections;
  }

  /** The first answer may be an empty one, and the next may be long in coming. Beside hits of other kinds nobody waits. */
  private showOutcome(): void {
    // `find` goes by the order of the list, not of the sections. With hits among the users, groups
    // pending and messages failed, pending is passed over and `failed` is told; with no hits at
    // all, `pending` wins.
    const { rows } = this;
    const hasHits = rows.length > 0;
    const outcomes = this.asked.map(({ outcome }) => outcome);
    const isWaitedFor = Boolean(this.expanded) || !hasHits;
    const told = (['pending', 'lost', 'failed'] as const).find(
      (outcome) => outcomes.includes(outcome) && (outcome !== 'pending' || isWaitedFor),
    );
    showOutcome(this.$el, told ?? 'answered', hasHits);
    // An answer that is still on its way may put its hits on top.
    const isSettled = !outcomes.some((outcome) => outcome === 'pending' || outcome === 'lost');
    if (outcomes.includes('failed')) headerHits.showPart(this.searchString, isSettled ? rows : []);
    else headerHits.show(this.searchString, isSettled ? rows : [], isSettled);
  }

  private releaseSections(): void {
    // Runs before the sections are released, so the observer is gone and can ask none of them for
    // another page.
    this.expand(undefined);
    headerHits.show();
    for (const section of this.sections) section.release();
  }
}
