/*
 * Runs the requests for one kind of hit and keeps its rows in step with the answers.
 * `loadFirstPage` and `loadNextPage` both go through `load`, which sets `outcome` to pending and
 * ends in `settle`, unless the request was aborted. Rows enter through `appendSearchResult` and
 * leave the map through their own `remove` event, whoever removes them. The owner closes, expands
 * and resets the section and reads `outcome` when `onSettled` is called.
 */
import type Backbone from 'backbone';
import { wasAborted } from '../../connection/rest';
import type { SearchOutcome, SearchRowView } from '../../contacts';
import { CHAT_TYPES, SEARCH_SIZE, SEARCH_TYPE } from '../../core/consts';
import { createI18nModule } from '../../core/i18n';
import { log } from '../../core/logging';
import { GlobalSearchModel, searchResultsTranslations } from '../../records/chats';
import { ChatsSearchItemView } from './rows/ChatsSearchItemView';
import { FoundMessageItemView } from './rows/FoundMessageItemView';
import headTemplate from './searchResultSubheadingTemplate.hbs';

/**
 * `action` does several jobs: it names the list's element, the collection on the model and the
 * text of the heading. The messages have no `target`, and that is what selects their row view.
 */
export const SEARCH_RESULT_LIST = [
  { action: 'favorites', searchType: SEARCH_TYPE.FAVORITES, target: 'favorites', chatType: CHAT_TYPES.PERSONAL },
  { action: 'users', searchType: SEARCH_TYPE.USERS, target: 'user', chatType: CHAT_TYPES.PRIVATE },
  { action: 'groups', searchType: SEARCH_TYPE.GROUPS, target: 'room', chatType: CHAT_TYPES.ROOM },
  { action: 'messages', searchType: SEARCH_TYPE.MESSAGES },
] as const;

type SectionKind = (typeof SEARCH_RESULT_LIST)[number];

export const searchTexts = createI18nModule(searchResultsTranslations);

/** One kind of hits: its request, and a row for each hit of all pages so far. The model holds only the latest page. */
export class SearchSection {
  readonly model: GlobalSearchModel;
  /** Of the latest request. */
  outcome: SearchOutcome = 'answered';
  private askAgain?: () => void;
  private readonly rows = new Map<unknown, SearchRowView>();
  /**
   * Remembered because an answer may arrive while the section is closed, and `load` must not show
   * it then.
   */
  private isClosed = false;

  constructor(
    readonly kind: SectionKind,
    readonly el: HTMLElement,
    /** Called after every answer, failure and loss. */
    private readonly onSettled: () => void,
  ) {
    this.model = new GlobalSearchModel({ searchType: kind.searchType, searchSize: SEARCH_SIZE.minNumber });
  }

  get hasMore(): boolean {
    return !this.model.isReachedToEnd && !this.model.isFetching;
  }

  /** The rows stay until the answer replaces them. */
  loadFirstPage(searchStr: string, searchSize: number): void {
    // Aborted first, so that an answer to an earlier text or size cannot land among the new rows.
    this.model.abortRequest();
    this.model.set({ searchSize });
    this.model.resetPage();
    this.askAgain = () => this.loadFirstPage(searchStr, searchSize);
    this.load(searchStr, () => this.removeRows());
  }

  loadNextPage(): void {
    this.model.incrementPage();
    this.askAgain = () => this.loadNextPage();
    this.load();
  }

  tryAgain(): void {
    // Sections that were answered keep their rows and are not asked again; a lost request is not
    // repeated here either.
    if (this.outcome === 'failed') this.askAgain?.();
  }

  /** While another section is expanded. */
  setClosed(isClosed: boolean): void {
    this.isClosed = isClosed;
    this.el.hidden = isClosed || this.rows.size === 0;
  }

  showExpanded(isExpanded: boolean): void {
    // The link belongs to the heading, which comes with the first row, so an empty section has
    // nothing to change.
    const link = this.el.querySelector('[data-type]');
    if (!link) return;
    link.textContent = searchTexts().t(isExpanded ? 'hide-search-results' : 'chats-search-result-all');
    // The view's click handlers are delegated by class, so swapping the two classes is enough to
    // change what the link does.
    link.classList.toggle('js-search-all', !isExpanded);
    link.classList.toggle('js-hide-all', isExpanded);
    link.ariaExpanded = String(isExpanded);
  }

  /** The messages that were found in a room go with it. */
  removeGone({ _id, roomID }: { _id?: string; roomID?: string }): void {
    const holdsMessages = this.kind.action === 'messages';
    // Removing a row deletes its entry during the loop, which a `Map` allows without skipping the
    // others.
    for (const [id, row] of this.rows) {
      if ((_id && id === _id) || (roomID && holdsMessages && row.model.get('roomID') === roomID)) {
        this.hits.remove(row.model);
        row.remove();
      }
    }
  }

  reset(): void {
    this.model.abortRequest();
    this.outcome = 'answered';
    // Each row view is removed by itself before `replaceChildren` empties the element, so its
    // `remove` event still clears the map.
    this.removeRows();
    // `clear` wipes the search type as well, so it is set again. The size is left out because
    // `loadFirstPage` sets it.
    this.model.clear().set({ searchType: this.kind.searchType });
    this.el.replaceChildren();
    this.setClosed(false);
  }

  release(): void {
    this.reset();
    this.model.release();
  }

  private get hits(): Backbone.Collection {
    return this.model[this.kind.action] as Backbone.Collection;
  }

  private load(searchStr?: string, makeRoom?: () => void): void {
    this.outcome = 'pending';
    this.model.fetch({
      searchStr,
      success: () => {
        // The old rows go before the new ones are compared with the map. Otherwise a hit from the
        // short list would count as a repeat and keep its old row. An empty answer leaves the rows
        // alone.
        if (this.hits.length > 0) makeRoom?.();
        // A page repeats a hit when a newer one has shifted it meanwhile.
        for (const hit of this.hits.models) if (!this.rows.has(hit.id)) this.appendSearchResult(hit);
        // Fewer than were asked for are all there are.
        const isAll = this.hits.length < SEARCH_SIZE.minNumber;
        // In an expanded section the link carries `js-hide-all` instead, so nothing is found and
        // the way back stays visible.
        this.el.querySelector('.js-search-all')?.toggleAttribute('hidden', isAll);
        // Removing the last old row has hidden the element, so it is shown again here if it has
        // rows and is not closed.
        this.setClosed(this.isClosed);
        this.settle('answered');
      },
      error: (_model, failure) => {
        // Whoever aborted has set, or is about to set, the outcome: `reset` to answered,
        // `loadFirstPage` to pending.
        if (wasAborted(failure)) return;
        log.warn('Unable to find results for this query ', failure);
        this.settle('failed');
      },
      onLost: () => this.settle('lost'),
    });
  }

  private settle(outcome: SearchOutcome): void {
    // Set before the callback, which reads it.
    this.outcome = outcome;
    this.onSettled();
  }

  private appendSearchResult(model: Backbone.Model): void {
    const { kind, el } = this;
    // `reset` empties the element, so the heading is built with the first row after it. Rows
    // removed singly leave the heading in place.
    if (!el.hasChildNodes()) {
      el.innerHTML = headTemplate({ title: searchTexts().t(kind.action), type: kind.searchType });
    }
    const options = { model, searchModel: this.model };
    const row = 'target' in kind ? new ChatsSearchItemView({ ...options, ...kind }) : new FoundMessageItemView(options);
    this.rows.set(model.id, row);
    row.once('remove', () => {
      this.rows.delete(model.id);
      if (this.rows.size === 0) el.hidden = true;
    });
    el.querySelector('.js-search-result')?.append(row.render().el);
  }

  private removeRows(): void {
    for (const row of this.rows.values()) row.remove();
  }
}
