/*
 * Turns typing into calls of the model's search and cancel. Enough text starts a timer; when it
 * runs out and the box is in sight, the trimmed text is searched, while too little text drops the
 * timer and cancels a search that has begun. `isSearching` remembers that a search was passed on
 * and not yet cancelled, `searchTimer` that one is still due. If the searched list has hits, they
 * are told of the text on input and focus, and called without one on leaving and clearing.
 */
import { config } from '../../../core/config';
import { Event, ViewChild } from '../../../core/mvc';
import { takeFocus, whenShown } from '../../focus';
import { type Hits, hearKey } from '../../hits';
import { BaseView, controlText, View } from '../../view';
import template from './SearchComponent.hbs';
import type { SearchInputModel } from './SearchInputModel';
import './SearchComponent.css';

const DEFAULT_MIN_LENGTH = 3;
const ACTIVE_CLASS = 'field-search--active';

interface SearchOptions {
  minSearchStringLength?: number;
  /** Where the keys belong to something else, the box waits for a click. */
  takesFocus?: boolean;
  /** Of the box whose place it takes: the search goes on. */
  text?: string;
}

/** The search box of lists: it asks its model to search once enough is typed and the typing pauses, and at Enter. */
@View({ tagName: 'label', className: 'component-ui component-ui__search field-search' })
export class SearchComponent extends BaseView<SearchInputModel, SearchOptions> {
  @ViewChild('.js-search-field') private readonly $input!: JQuery<HTMLInputElement>;
  declare isSearching: boolean;
  declare private searchTimer?: number;
  declare private stopWaitingForFocus?: () => void;
  declare private stopWaitingForSight?: () => void;

  initialize(): void {
    this.isSearching = false;
  }

  @Event('input .js-search-field')
  handleInput(): void {
    this.followText();
    if (this.isEnough) this.scheduleSearch();
    else this.endSearch();
  }

  @Event('focusin .js-search-field')
  followText(): void {
    // Too short a text is passed on as an empty one, unlike leaving, which passes none.
    this.hits?.type(this.isEnough ? this.text : '');
  }

  @Event('focusout .js-search-field')
  leave(): void {
    this.hits?.type();
  }

  @Event('keydown .js-search-field')
  handleKey(event: JQuery.KeyDownEvent): void {
    // The callback searches at once only while a search is still due, so it cannot repeat one that
    // has already been passed on.
    hearKey(event.originalEvent as KeyboardEvent, this.hits, () => this.searchTimer && this.search());
    if (event.key !== 'Escape' || !this.$input.val()) return;
    // This Escape is spent on the text: the dialog or chat around the box stays open.
    event.stopPropagation();
    this.handleSearchCancel(event);
  }

  handleSearchCancel(event?: JQuery.TriggeredEvent): void {
    event?.preventDefault();
    this.isSearching = false;
    this.stopWaiting();
    this.$input.val('');
    this.hits?.type();
    this.model.cancelSearch();
  }

  @Event('click .js-search-clear')
  clearSearch(event?: JQuery.TriggeredEvent): void {
    this.handleSearchCancel(event);
    this.takeKeyboard();
  }

  takeKeyboard(): void {
    takeFocus(this.$input[0]);
  }

  render(): this {
    const data = this.model.toJSON();
    this.$el.html(template({ ...data, clearLabel: controlText('clear') })).addClass(data.className ?? '');
    this.$input.val(this.options.text ?? '');
    // A text taken over from another box is searched after the usual delay, as if it had just been
    // typed.
    if (this.isEnough) this.scheduleSearch();
    this.stopWaitingForFocus?.();
    if (this.options.takesFocus !== false) {
      this.stopWaitingForFocus = whenShown(this.el, () => takeFocus(this.$input[0], { from: document.body }));
    }
    return this;
  }

  remove(options?: unknown): this {
    this.stopWaiting();
    this.stopWaitingForFocus?.();
    this.leave();
    return super.remove(options);
  }

  get text(): string {
    return this.$input.val() ?? '';
  }

  private get hits(): Hits | undefined {
    return this.model.get('hits');
  }

  /** Blanks count. */
  private get isEnough(): boolean {
    // A minimum of zero falls back to 3 as well, because of `||`.
    return this.text.length >= (this.options.minSearchStringLength || DEFAULT_MIN_LENGTH);
  }

  private scheduleSearch(): void {
    this.stopWaiting();
    this.$el.toggleClass(ACTIVE_CLASS, this.text.trim() !== '');
    this.searchTimer = window.setTimeout(() => {
      // While the hits report `isAsked`, the search is put off by a whole delay each time.
      if (this.hits?.isAsked) {
        this.scheduleSearch();
        return;
      }
      // Another search may have taken the box's place by now, and would close.
      this.stopWaitingForSight = whenShown(this.el, () => this.search());
    }, config.headerSearchDelay);
  }

  private search(): void {
    // Three blanks are enough to get here but trim to nothing; that clears the box and cancels
    // instead of searching.
    const query = this.text.trim();
    this.isSearching = query !== '';
    this.dropTimer();
    if (this.isSearching) this.model.handeSearch(query);
    else this.handleSearchCancel();
  }

  /** The text stays. */
  private endSearch(): void {
    this.stopWaiting();
    // Shortening "ann" to "an" after its search cancels once; at "a" the flag is already down.
    if (this.isSearching) this.model.cancelSearch();
    this.isSearching = false;
  }

  private stopWaiting(): void {
    this.dropTimer();
    this.$el.removeClass(ACTIVE_CLASS);
  }

  private dropTimer(): void {
    clearTimeout(this.searchTimer);
    // The timer may have run out already and left the search waiting for the box to be seen.
    this.stopWaitingForSight?.();
    // handleKey reads this field as the sign that a search is due.
    this.searchTimer = undefined;
  }
}
