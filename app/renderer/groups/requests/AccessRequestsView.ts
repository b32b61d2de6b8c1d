/*
 * Lists the people who ask to join a room and lets an administrator answer one, several or all of
 * them. Pages, search and selection live in the requests collection, while the total comes from
 * the counter in the options; events of both redraw rows, head and footer. Answers go out through
 * the functions of `answerRequests`, each given an ending that closes its question when this panel
 * is removed. `render()` must run before anything that touches the list or the select-all box, as
 * it makes both.
 */
import $ from 'jquery';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { SearchComponent, SearchInputModel } from '../../components/controls/search';
import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { UNTIL_ANSWERED } from '../../connection/rest';
import { type Ending, untilEvent } from '../../core/alerts';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { type AccessRequestCountModel, type AccessRequestModel, AccessRequestsCollection } from '../../records/rooms';
import { PeopleListView } from '../rows';
import { AccessRequestActionsView } from './AccessRequestActionsView';
import { AccessRequestItemView } from './AccessRequestItemView';
import accessRequestsPanelTemplate from './accessRequestsPanelTemplate.hbs';
import { answerAll, answerSelected, answerSingle, openExpiredLinkModal } from './answerRequests';
import type { Verdict } from './requestQuestion';
import './AccessRequestsView.css';

interface Options {
  roomID: string;
  /** Its maker fetches and releases it. */
  accessRequestsCount: AccessRequestCountModel;
  /**
   * Opens the notice of the expired link after the first successful load, provided that somebody
   * has asked.
   */
  isLinkExpired?: boolean;
  /** A tab of the conference window, which leaves the info panel's head alone. */
  isConference?: boolean;
}

/** The requests to join one room. Rows and count change only by the server's events, never by a click. */
@View({ className: 'info-panel-users-wrapper access-requests' })
export class AccessRequestsView extends BaseView<undefined, Options> {
  declare private requests: AccessRequestsCollection;
  declare private list: PeopleListView<AccessRequestModel>;
  declare private selectAll: CheckboxComponent;
  declare private isMultipleSelectEnabled: boolean;
  /**
   * Set by the first successful load, so later pages and searches do not bring the notice of the
   * expired link again.
   */
  declare private hasLoaded?: boolean;

  initialize(): void {
    this.isMultipleSelectEnabled = false;
    this.requests = new AccessRequestsCollection(null, { roomID: this.options.roomID });
    this.listenTo(this.requests, {
      'update change:isFetching': this.showRequests,
      'change:selectedItems': this.renderRequestsCounter,
    });
    this.listenTo(this.options.accessRequestsCount, 'change:count', this.showCountAndFill);
    // The events of an outage are gone.
    const readAgain = () => this.search(this.requests.searchString);
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, readAgain);
  }

  render(): this {
    // Subviews of an earlier rendering go first, because the template replaces the elements that
    // hold them.
    this.removeSubviews();
    this.$el.html(accessRequestsPanelTemplate({ isConference: this.options.isConference }));

    const onSearch = (text?: string) => this.search(text);
    const searchModel = new SearchInputModel({ onSearch, onCancel: () => onSearch() });
    const field = new SearchComponent({ model: searchModel, takesFocus: !this.options.isConference });
    this.place('search', '.js-search-requests', field);

    const viewValue = localizationManager.get('selectAll');
    this.selectAll = new CheckboxComponent({ model: new CheckboxInputModel({ viewValue }) });
    this.listenTo(this.selectAll, 'checked', this.setSelectAll);
    this.place('selectAll', '.js-select-all', this.selectAll);

    this.list = new PeopleListView<AccessRequestModel>({
      createRow: (model) => new AccessRequestItemView({ model, activate: (event) => this.activate(model, event) }),
      onMoreWanted: () => this.loadPage(),
    });
    this.place('list', '.info-panel-users', this.list);

    this.loadPage();
    this.showCount();
    return this;
  }

  onActionBtnClick(event: JQuery.TriggeredEvent, $targetEl: JQuery): void {
    this.openMenu({
      event,
      $targetEl,
      isForAll: true,
      answer: (verdict) => answerAll(verdict, this.requests, this.options.accessRequestsCount, this.untilGone),
    });
  }

  @Event('click .js-disable-multiple-select')
  leaveMultipleSelect(): void {
    this.selectAll.setCheck(false);
    this.setSelectAll(false);
    this.setMultipleSelect(false);
    takeFocus(this.list.el);
  }

  @Event('click .js-accept-requests')
  acceptSelected(): void {
    answerSelected('accept', this.requests, this.options.accessRequestsCount, this.untilGone);
  }

  @Event('click .js-reject-requests')
  rejectSelected(): void {
    answerSelected('reject', this.requests, this.options.accessRequestsCount, this.untilGone);
  }

  /**
   * The collection was made here, so it is released here, once the view itself is gone.
   */
  remove(): this {
    super.remove();
    this.requests.release();
    return this;
  }

  /**
   * Each reading makes a new ending, so no two questions share one.
   */
  private get untilGone(): Ending {
    return untilEvent(this, 'remove');
  }

  /** Until the counter is answered, the list is all that is known. */
  private get count(): number {
    // A count of 0 is an answer and stands; only a missing one falls back on the rows.
    return this.options.accessRequestsCount.get('count') ?? this.requests.length;
  }

  private place(name: string, holder: string, view: SearchComponent | CheckboxComponent | typeof this.list): void {
    this.registerSubview(name, view);
    this.$(holder).append(view.render().el);
  }

  private loadPage(): void {
    this.requests.fetch(this.outcomes(this.requests.length));
  }

  /**
   * "All" means everybody who has asked, not those a text has found, so the box is disabled during
   * a search. The list starts over, hence the 0: any row found counts as growth.
   */
  private search(searchStr?: string): void {
    this.selectAll.setDisabled(Boolean(searchStr));
    this.requests.fetchBySearch({ searchStr, ...UNTIL_ANSWERED, ...this.outcomes(0) });
  }

  /**
   * Callbacks for one fetch, which rely on `success` coming before `complete`. Growth from, say,
   * 10 rows to 20 lets the next page be loaded if there is still room. A page that adds nothing
   * ends the chain, or a panel that is not full would go on asking forever.
   */
  private outcomes(lengthBefore: number) {
    let hasGrown = false;
    return {
      success: () => {
        if (!this.hasLoaded && this.options.isLinkExpired && this.count > 0)
          openExpiredLinkModal(this.requests, this.untilGone);
        this.hasLoaded = true;
        hasGrown = this.requests.length > lengthBefore;
      },
      complete: () => hasGrown && this.showCountAndFill(),
    };
  }

  /** Without a scroll too: the panel may be taller than a page, or answers have taken its rows. */
  private showCountAndFill(): void {
    // After a failed page nothing is loaded from here, or each change of the count would repeat
    // the failing call.
    if (this.list.isEndInSight && !this.requests.hasMissingPage) this.loadPage();
    this.showCount();
  }

  private activate(request: AccessRequestModel, event: JQuery.TriggeredEvent): void {
    if (this.isMultipleSelectEnabled) {
      // While selecting, a right click neither ticks the row nor opens a menu.
      if (event.type !== 'contextmenu') request.toggleSelection(!request.isSelected());
      return;
    }
    const answer = (verdict: Verdict) => answerSingle(verdict, request, this.untilGone);
    const menu = this.openMenu({ event, $targetEl: $(event.currentTarget), answer });
    // Another administrator may be faster.
    menu.listenTo(request, 'remove', () => this.removeSubview('menu'));
  }

  private openMenu(options: {
    event: JQuery.TriggeredEvent;
    $targetEl: JQuery;
    isForAll?: boolean;
    answer(verdict: Verdict): void;
  }): AccessRequestActionsView {
    // Row menus and the panel's menu share one name, so at most one is open and opening another
    // replaces it.
    this.removeSubview('menu');
    const menu = new AccessRequestActionsView({ ...options, selectMultiple: () => this.setMultipleSelect(true) });
    this.registerSubview('menu', menu.render());
    return menu;
  }

  /**
   * Ticks are not touched here; whoever leaves the mode clears them first. The flag has to be set
   * before `showCount()`, which reads it to hide the head's button. A conference tab gets its own
   * event, as `showCount()` sends none for it.
   */
  setMultipleSelect(isEnabled: boolean): void {
    this.isMultipleSelectEnabled = isEnabled;
    this.$el.toggleClass('access-requests--selecting', isEnabled);
    this.$('.js-select-all, .js-panel-footer').prop('hidden', !isEnabled);
    if (this.options.isConference) eventBus.trigger(APP_EVENTS.CONFERENCE_PANEL_CHANGE_BUTTON_STATE, isEnabled);
    this.showCount();
  }

  /**
   * With "select all" on, `selectedModels` holds those left out, otherwise those chosen. Its
   * meaning flips with the box, so it has to start empty either way, and only after the rows have
   * been toggled.
   */
  private setSelectAll(isChecked: boolean): void {
    this.requests.setSelectAll(isChecked);
    this.requests.toggleAllModelsSelection(isChecked);
    // A search may have hidden some that were ticked.
    this.requests.selectedModels = [];
    this.renderRequestsCounter();
  }

  private showRequests(): void {
    const { isFetching: isLoading, searchString, models } = this.requests;
    // While a missing page is being fetched again, it counts as loading and not as failed.
    const hasFailed = this.requests.hasMissingPage && !isLoading;
    // The list gets a copy, since the collection changes its own array in place.
    this.list.show([...models], { isLoading, isSearch: Boolean(searchString), hasFailed });
    // A search without hits is not "empty" as long as the count is above 0; the list then says so
    // itself.
    const isEmpty = this.count === 0 && models.length === 0 && !isLoading && !hasFailed;
    this.$('.info-panel-users').prop('hidden', isEmpty);
    this.$('.empty-list-wrapper').prop('hidden', !isEmpty);
  }

  private showCount(): void {
    const { count } = this;
    this.showRequests();
    this.renderRequestsCounter();
    if (this.options.isConference) return;
    const title = localizationManager.get('access-requests');
    eventBus.trigger(APP_EVENTS.DETAILS_CHANGE_PANEL_TITLE, count > 0 ? `${title} (${count})` : title);
    // With 3 requests the title ends in "(3)" and the button shows; with none the title is bare
    // and the button hidden.
    eventBus.trigger(APP_EVENTS.DETAILS_CHANGE_ACTION_BUTTON_STATE, count === 0 || this.isMultipleSelectEnabled);
  }

  private renderRequestsCounter(): void {
    const { isSelectAll, selectedModels } = this.requests;
    // With 7 requests and one left out under "select all" this is 7 - 1 = 6; with two single ticks
    // it is 2.
    const chosen = isSelectAll ? this.count - selectedModels.length : selectedModels.length;
    const noun = localizationManager.getPluralisation('access-requests-plural', chosen);
    this.$('.js-requests-counter').text(chosen > 0 ? `${chosen} ${noun}` : '');
    // Count and left-out requests come from different sources, so the difference may fall below 0
    // for a moment.
    this.$('.js-action-buttons').prop('hidden', chosen <= 0);
  }
}
