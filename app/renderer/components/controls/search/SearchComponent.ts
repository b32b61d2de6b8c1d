import { config } from '../../../core/config';
import { Event, ViewChild } from '../../../core/mvc';
import { takeFocus, whenShown } from '../../focus';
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
}

/** The search box of lists: it asks its model to search once enough is typed and the typing pauses. */
@View({ tagName: 'label', className: 'component-ui component-ui__search field-search' })
export class SearchComponent extends BaseView<SearchInputModel, SearchOptions> {
  @ViewChild('.js-search-field') private readonly $input!: JQuery<HTMLInputElement>;
  declare isSearching: boolean;
  declare private searchTimer?: number;
  declare private stopWaitingForFocus?: () => void;

  initialize(): void {
    this.isSearching = false;
  }

  @Event('input .js-search-field')
  handleInput(): void {
    const text = this.$input.val() ?? '';
    if (text.length >= (this.options.minSearchStringLength || DEFAULT_MIN_LENGTH)) this.scheduleSearch(text.trim());
    else if (text === '' && this.isSearching) this.clearSearch();
    else if (text === '') this.stopWaiting();
  }

  @Event('keydown .js-search-field')
  handleKey(event: JQuery.TriggeredEvent): void {
    if (event.key === 'Enter') event.preventDefault();
    if (event.key === 'ArrowDown') this.model.leave();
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
    this.model.cancelSearch();
  }

  @Event('click .js-search-clear')
  clearSearch(event?: JQuery.TriggeredEvent): void {
    this.handleSearchCancel(event);
    takeFocus(this.$input[0]);
  }

  render(): this {
    const data = this.model.toJSON();
    this.$el.html(template({ ...data, clearLabel: controlText('clear') })).addClass(data.className ?? '');
    this.stopWaitingForFocus?.();
    if (this.options.takesFocus !== false) {
      this.stopWaitingForFocus = whenShown(this.el, () => takeFocus(this.$input[0], { from: document.body }));
    }
    return this;
  }

  remove(options?: unknown): this {
    this.stopWaiting();
    this.stopWaitingForFocus?.();
    return super.remove(options);
  }

  private scheduleSearch(query: string): void {
    this.stopWaiting();
    this.$el.toggleClass(ACTIVE_CLASS, query !== '');
    this.searchTimer = window.setTimeout(() => {
      this.isSearching = query !== '';
      if (this.isSearching) this.model.handeSearch(query);
      else this.handleSearchCancel();
    }, config.headerSearchDelay);
  }

  private stopWaiting(): void {
    clearTimeout(this.searchTimer);
    this.$el.removeClass(ACTIVE_CLASS);
  }
}
