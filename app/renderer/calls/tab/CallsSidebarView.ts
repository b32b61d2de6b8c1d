/*
 * Shows the sidebar of the calls: a paged list of rows, a menu, and the tools for selecting and
 * deleting. Rows read and change the shared page state and `selection`; each change of the
 * selection comes back through `handleCallsSelection`, which opens the tools and corrects the
 * select-all checkbox. Requests to open a chat arrive over a channel and go out on the event bus,
 * where the collection marks the chat as open. Deleting only calls the service, and the rows go
 * when the collection hears of it.
 */
import Backbone from 'backbone';
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  ContextMenuModel,
} from '../../components/context-menu';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import type { Popup } from '../../components/popup';
import { BaseView, View } from '../../components/view';
import { PagedRowsView } from '../../contacts';
import { ask, untilEvent } from '../../core/alerts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { Event } from '../../core/mvc';
import type { CallHistoryChatModel } from '../../records/calls';
import { showDeletionFailure } from '../../records/chats';
import { CallHistoryService, idQuery } from '../deleting/callHistoryService';
import { ExternalCallDeleteModalView } from '../deleting/ExternalCallDeleteModalView';
import type { CallHistoryCollection } from './CallHistoryCollection';
import { CallsListItemView } from './CallsListItemView';
import template from './callsSidebarTemplate.hbs';
import { callsSidebarTranslations } from './callsSidebarTranslations';
import './CallsSidebarView.css';

type PageState = Backbone.Model<{ isSearching: boolean; hasPanelSelected?: boolean }>;

/** The sidebar of the calls. The collection follows the server; this draws what is in sight, selects and deletes. */
@View({ tagName: 'section', className: 'contacts contacts--calls-sidebar' })
export class CallsSidebarView extends BaseView<undefined, { state: PageState }> {
  declare collection: CallHistoryCollection;
  /**
   * Set in `initialize`, as is `holdReload`. `declare` emits no field, so no initializer can
   * overwrite them after the base constructor has run.
   */
  declare private selection: Backbone.Collection<CallHistoryChatModel>;
  declare private holdReload: (isNeeded: boolean) => void;

  initialize(): void {
    const { state } = this.options;
    state.set({ hasPanelSelected: false });
    // Holds the very records of the list, not copies. A Backbone collection drops a model that
    // fires 'destroy', so a deleted chat leaves the selection too.
    this.selection = new Backbone.Collection<CallHistoryChatModel>();
    this.holdReload = pageReload.createHold();
    // A new page also changes what "all" means: with 20 of 20 chats ticked, loading 20 more must
    // clear the select-all checkbox.
    this.listenTo(this.collection, 'update reset', this.showTools);
    this.listenTo(state, 'change:isSearching', this.toggleSidebar);
    this.listenTo(this.selection, 'update reset', this.handleCallsSelection);
    this.listenTo(channel('calls-channel'), APP_EVENTS.CALL_SELECT_REQUEST, this.handleSelectRequest);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_MOVED, this.handleConferenceMove);
    // The user can join no second call.
    this.listenTo(channel('call-radio'), 'change', () => this.rows?.renderRows());
  }

  render(): this {
    const { t } = callsSidebarTranslations();
    const { collection } = this;
    const title = t('sidebar-calls-call-sidebar');
    // The old subviews go before the markup that holds their elements is replaced.
    this.removeSubviews();
    this.$el.html(
      template({
        title,
        menu: t('menu-call-sidebar'),
        deleteSelected: t('delete-selected-call-sidebar'),
        cancel: t('cancel-call-sidebar'),
        noConnection: t('no-connection-call-sidebar'),
      }),
    );
    this.renderAllSelectCheckbox();
    // `order` decides where a row stands, while `collection` brings the pages. The two differ,
    // since a chat can move in the order without being added again.
    const rows = new PagedRowsView<CallHistoryChatModel>({
      el: this.$('.js-scroll')[0],
      collection,
      order: collection.order,
      createRow: (chat) => this.createRow(chat),
      fetchNextPage: () => collection.fetchNextPageCalls(),
      hasReachedEnd: () => collection.isReachedToEnd,
      texts: { title, noRows: t('no-calls'), pageFailed: t('page-failed'), tryAgain: t('try-again') },
      listClass: 'calls-list js-calls-recent',
    });
    this.setSubview('rows', rows.render());
    // Needs the select-all checkbox from above, as it also sets its tick.
    this.showTools();
    // The search may have begun before this view listened for it.
    this.toggleSidebar();
    return this;
  }

  @Event('click .js-menu-sidebar')
  toggleMenuSidebar({ clientX, clientY }: JQuery.TriggeredEvent): void {
    if (this.collection.length === 0) return;
    const { t } = callsSidebarTranslations();
    const model = new ContextMenuModel({
      items: [
        {
          option: 'select-all',
          title: t('select-call-sidebar'),
          icon: { iconType: 'select', iconNamespace: 'dropMenu' },
          // Only opens the selecting; nothing is ticked until the user clicks a row or the
          // select-all checkbox.
          action: () => this.togglePanelSelected(true),
        },
        {
          option: 'delete-all',
          title: t('clear-call-list-sidebar'),
          icon: { iconType: 'delete', iconNamespace: 'dropMenu' },
          isDanger: true,
          action: () => this.onDeleteAll(),
        },
      ],
      $targetEl: this.$('.js-menu-sidebar'),
      cursorPosition: { clientX, clientY },
      position: CONTEXT_MENU_POSITION.BOTTOM,
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    this.showPopup(new ContextMenuComponent({ model }));
  }

  @Event('click .js-delete-select-calls')
  onDeleteSelectCalls(): void {
    if (this.selection.length === 0) return;
    this.showPopup(
      new ExternalCallDeleteModalView({
        selectedCallsCollection: this.selection,
        onDeleteCalls: (chats) => this.onDeleteCalls(chats),
        onSelectedClose: () => this.onSelectedClose(),
      }),
    );
  }

  @Event('click .js-selected-close')
  onSelectedClose(): void {
    // Must come first: emptying the selection fires 'reset', whose handler opens the tools again,
    // and the next line then closes them.
    this.select([]);
    this.togglePanelSelected(false);
  }

  /** An empty list would mean the whole history. */
  onDeleteCalls(chats: CallHistoryChatModel[]): void {
    // A chat without an `_id` drops out, as `flatMap` flattens the empty array to nothing: 'a',
    // undefined, 'b' gives ['a', 'b'].
    const ids = chats.flatMap((chat) => chat.get('_id') ?? []);
    if (ids.length > 0) CallHistoryService.deleteCallHistory(idQuery(ids), undefined, showDeletionFailure);
  }

  remove(options?: unknown): this {
    // The calls outlive their sidebar, and no tick does.
    this.select([]);
    // After `select`, whose reset has just turned this on.
    this.options.state.set({ hasPanelSelected: false });
    this.holdReload(false);
    return super.remove(options);
  }

  private get rows(): PagedRowsView<CallHistoryChatModel> | undefined {
    return this.getSubview('rows');
  }

  private createRow(model: CallHistoryChatModel): CallsListItemView {
    return new CallsListItemView({
      model,
      state: this.options.state,
      selectedCallsCollection: this.selection,
      callOf: (chat) => this.collection.callOf(chat),
      onDeleteCalls: (chats) => this.onDeleteCalls(chats),
      showPopup: (popup) => this.showPopup(popup),
    });
  }

  private showPopup(popup: Popup): void {
    // One popup at a time: a new menu or dialog replaces the one before it.
    this.removeSubview('popup');
    this.setSubview('popup', popup);
    popup.open();
  }

  private async onDeleteAll(): Promise<void> {
    const { t } = callsSidebarTranslations();
    const isSure = await ask({
      title: t('delete-all-calls-history-modal-title-call-sidebar'),
      message: t('delete-all-calls-history-modal-message-call-sidebar'),
      cancelBtn: t('cancel-call-sidebar'),
      answers: [{ title: t('clear-call-sidebar'), isDanger: true }],
      until: [untilEvent(this, 'remove')],
    });
    if (isSure) CallHistoryService.deleteAllCallHistory(undefined, undefined, showDeletionFailure);
  }

  private handleSelectRequest(chat: CallHistoryChatModel): void {
    // Asked again here, because a moved call arrives without the check that a row makes on a
    // click.
    if (!chat.get('isActive')) eventBus.trigger(APP_EVENTS.CALL_CONTACT_SELECTED, chat);
  }

  private async handleConferenceMove({ roomID }: { roomID?: string } = {}): Promise<void> {
    // Answers nothing for a room that is already listed, so only a chat that this call has brought
    // in gets opened.
    const chat = await this.collection.bringIn(roomID);
    // The rows are looked up after the wait, since the view may have changed while the chat was
    // being fetched.
    if (chat && this.rows) this.handleSelectRequest(chat);
  }

  private showTools(): void {
    const { length } = this.collection;
    this.$('.js-menu-sidebar')
      .prop('disabled', length === 0)
      .toggleClass('heading__icon--settings', length > 0)
      .toggleClass('heading__icon--settings-no-active', length === 0);
    this.markSelectAll();
  }

  private toggleSidebar(): void {
    this.$el.toggleClass('contacts--hidden', Boolean(this.options.state.get('isSearching')));
  }

  private renderAllSelectCheckbox(): void {
    const viewValue = callsSidebarTranslations().t('all-calls-sidebar');
    const model = new CheckboxInputModel({ value: 'select-all-item', viewValue, isChecked: this.selection.length > 0 });
    const checkbox = new CheckboxComponent({ model, isLikeRadio: true });
    this.setSubview('select-all', checkbox);
    checkbox.on('checked', this.onSelectAll, this);
    this.$('.js-select-all').append(checkbox.render().el);
  }

  private onSelectAll(isChecked: boolean): void {
    // Means the chats loaded so far, not the pages still to come.
    this.select(isChecked ? this.collection.models : []);
  }

  private select(chats: CallHistoryChatModel[]): void {
    const chosen = new Set(chats);
    // Goes through the whole collection, so that chats without a row in sight are ticked or
    // cleared too. The single `reset` afterwards reports the choice once instead of once per chat.
    for (const chat of this.collection.models) chat.set({ selected: chosen.has(chat) });
    this.selection.reset(chats);
  }

  private handleCallsSelection(): void {
    this.holdReload(this.selection.length > 0);
    // Also when the selection has become empty: unticking the last row leaves the checkboxes in
    // place, and `onSelectedClose` puts them away.
    this.togglePanelSelected(true);
    this.markSelectAll();
  }

  private markSelectAll(): void {
    // Comparing lengths is enough while the selection is drawn from this collection. The first
    // test keeps an empty list from counting as fully ticked, as 0 equals 0.
    const isAll = this.collection.length > 0 && this.selection.length === this.collection.length;
    this.getSubview<CheckboxComponent>('select-all')?.setCheck(isAll);
  }

  private togglePanelSelected(isOn: boolean): void {
    // The state reaches the rows, which show or hide their checkboxes; the tools belong to this
    // view and are switched directly.
    this.options.state.set({ hasPanelSelected: isOn });
    this.$('.js-calls-settings').prop('hidden', !isOn);
  }
}
