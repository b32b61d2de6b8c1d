import Backbone from 'backbone';
import { listPreloaderItemTemplate } from '../../components/controls/list-loader';
import { SwitchComponent, SwitchInputModel } from '../../components/controls/switch';
import { RowWindow } from '../../components/row-window';
import { BaseView, View } from '../../components/view';
import { offlineManager } from '../../connection/offline';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { dayjs } from '../../core/formats';
import { Event } from '../../core/mvc';
import type { ChatModel, ChatsCollection } from '../../records/chats';
import { getSearchDialogMessageInitialized, MessageSearchStore } from '../../records/messages';
import type { PageState } from '../pageState';
import { showPinningFailure } from '../pinning/showPinningFailure';
import { ChatListItemView } from '../row/ChatListItemView';
import type { Popup } from '../row/chatMenu';
import template from './ChatListView.hbs';
import { chatListTranslations } from './chatListTranslations';
import { inFirstPlacePersonalChat } from './inFirstPlacePersonalChat';
import './ChatListView.css';

type ForwardMode = 'MESSAGE_FORWARD' | 'CONTACT_SHARE';

const chats = channel('chats-channel');

/** The sidebar of the chats. The collection follows the server; this draws what is in sight, and asks for pages. */
@View({ tagName: 'section', className: 'contacts' })
export class ChatListView extends BaseView<undefined, { state: PageState }> {
  declare collection: ChatsCollection;
  declare private rows?: RowWindow<ChatModel>;
  declare private selectedChatsCollection: Backbone.Collection<ChatModel>;
  declare private forwardMode: ForwardMode | null;
  declare private toDefaultPlacePersonalChat?: () => void;
  declare private hasPageCome?: boolean;
  declare private midnightTimer?: number;
  declare private stopFollowingSearch: () => void;

  initialize(): void {
    const { state } = this.options;
    this.forwardMode = null;
    this.selectedChatsCollection = new Backbone.Collection<ChatModel>();
    state.set({ hasPanelSelected: false });

    this.listenTo(this.collection, {
      'update reset reorder': this.showOrder,
      'change:isFetching': this.handleFetching,
      sync: (source: unknown) => {
        this.hasPageCome ||= source === this.collection;
      },
    });
    this.listenTo(state, {
      'change:isSearching': this.toggleSidebar,
      'change:hasPanelSelected': this.handleChatsSelection,
    });
    this.listenTo(this.selectedChatsCollection, 'add remove', this.handleChatsSelection);
    this.listenTo(chats, {
      [APP_EVENTS.MESSAGE_FORWARD_START]: () => this.startChoice('MESSAGE_FORWARD'),
      [APP_EVENTS.CONTACT_SHARE_START]: () => this.startChoice('CONTACT_SHARE'),
      [APP_EVENTS.MESSAGE_FORWARD_CANCEL]: this.cancelChoice,
      [APP_EVENTS.CONTACT_SHARE_CANCEL]: this.cancelChoice,
      [APP_EVENTS.MESSAGE_FORWARD_FINISH]: this.finishChoice,
      [APP_EVENTS.CONTACT_SHARE_FINISH]: this.finishChoice,
    });
    this.listenTo(eventBus, APP_EVENTS.CHAT_PINNING_FAILED, (refusal) =>
      showPinningFailure(this.collection, refusal, (popup) => this.showPopup(popup)),
    );
    this.stopFollowingSearch = MessageSearchStore.subscribe(
      (search) => search.isInitialized,
      () => this.toggleSidebar(),
    );
  }

  render(): this {
    const { t } = chatListTranslations();
    this.rows?.remove();
    this.removeSubviews();
    this.$el.html(
      template({
        title: t('sidebar-chats-chat'),
        noConnection: t('no-connection-chat-sidebar'),
        noChats: t('no-chats'),
        pageFailed: t('page-failed'),
        tryAgain: t('try-again'),
      }),
    );
    this.renderSwitchSeveralChoiceChats();
    this.rows = new RowWindow(
      this.$('.js-scroll')[0] as HTMLElement,
      this.$('.js-rows')[0] as HTMLElement,
      this.collection.order,
      (chat) => this.createRow(chat),
      () => this.collection.isChatsLoaded && this.fetchNextPageChats(),
    );
    this.showOrder();
    this.toggleSidebar();
    this.redrawAtMidnight();
    return this;
  }

  @Event('click .js-retry')
  fetchNextPageChats(): void {
    if (!offlineManager.showStatus) void this.collection.fetchNextPageChats();
  }

  remove(options?: unknown): this {
    clearTimeout(this.midnightTimer);
    this.stopFollowingSearch();
    this.rows?.remove();
    this.rows = undefined;
    this.selectedChatsCollection.reset();
    return super.remove(options);
  }

  private createRow(model: ChatModel): ChatListItemView {
    const { selectedChatsCollection, options } = this;
    const showPopup = (popup: Popup) => this.showPopup(popup);
    return new ChatListItemView({ model, state: options.state, selectedChatsCollection, showPopup });
  }

  /** Menus and dialogs belong to the list: a row goes as soon as it is out of sight. */
  private showPopup(popup: Popup): void {
    this.removeSubview('popup');
    this.setSubview('popup', popup);
    popup.open();
  }

  private showOrder(): void {
    this.rows?.update();
    this.$('.js-no-chats').prop('hidden', this.collection.length > 0 || !this.collection.isReachedToEnd);
  }

  private handleFetching(isFetching: boolean): void {
    if (isFetching) this.hasPageCome = false;
    else this.showOrder();
    this.$('.js-loading').html(isFetching ? listPreloaderItemTemplate({}) : '');
    this.$('.js-page-failed').prop('hidden', isFetching || this.hasPageCome || offlineManager.showStatus);
    // A window that is taller than the pages so far is never scrolled.
    if (this.hasPageCome) queueMicrotask(() => this.rows?.isEndInSight && this.fetchNextPageChats());
  }

  /** Today's times become dates. */
  private redrawAtMidnight(): void {
    clearTimeout(this.midnightTimer);
    this.midnightTimer = window.setTimeout(() => {
      this.rows?.renderRows();
      this.redrawAtMidnight();
    }, dayjs().endOf('day').diff(dayjs()) + 1);
  }

  private toggleSidebar(): void {
    const isHidden = this.options.state.get('isSearching') || getSearchDialogMessageInitialized();
    this.$el.toggleClass('contacts--hidden', isHidden);
  }

  private renderSwitchSeveralChoiceChats(): void {
    const model = new SwitchInputModel({
      title: chatListTranslations().t('select-multiple-chats-sidebar'),
      classTitle: 'info-panel-settings__title',
      onToggle: (isOn: boolean) => this.switchSeveralChoice(isOn),
    });
    const control = new SwitchComponent({ model }).render();
    this.setSubview('switch', control);
    this.$('#select-multiple').append(control.el);
  }

  private switchSeveralChoice(hasPanelSelected: boolean): void {
    const ticked = [...this.selectedChatsCollection.models];
    this.selectedChatsCollection.reset();
    for (const chat of ticked) chat.set({ selected: false });
    this.options.state.set({ hasPanelSelected });
    this.getSubview<SwitchComponent>('switch')?.setCheck(hasPanelSelected);
  }

  private handleChatsSelection(): void {
    const isSharing = this.forwardMode === 'CONTACT_SHARE';
    chats.trigger(isSharing ? APP_EVENTS.CONTACT_SHARE_MULTIPLE_CHOICE : APP_EVENTS.MESSAGE_FORWARD_MULTIPLE_CHOICE, {
      selectedChatsCollection: this.selectedChatsCollection,
      hasPanelSelected: this.options.state.get('hasPanelSelected'),
    });
  }

  private startChoice(mode: ForwardMode): void {
    this.forwardMode = mode;
    this.toDefaultPlacePersonalChat ??= inFirstPlacePersonalChat(this.collection);
    this.$('.several_messages').prop('hidden', false);
  }

  private cancelChoice(): void {
    this.toDefaultPlacePersonalChat?.();
    this.finishChoice();
  }

  private finishChoice(): void {
    this.toDefaultPlacePersonalChat = undefined;
    this.switchSeveralChoice(false);
    this.forwardMode = null;
    this.$('.several_messages').prop('hidden', true);
  }
}
