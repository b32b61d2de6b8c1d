import Backbone from 'backbone';
import { SwitchComponent, SwitchInputModel } from '../../components/controls/switch';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { PagedRowsView } from '../../contacts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { USER_TYPES } from '../../core/consts';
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
  declare private selectedChatsCollection: Backbone.Collection<ChatModel>;
  declare private forwardMode: ForwardMode | null;
  declare private toDefaultPlacePersonalChat?: () => void;
  declare private stopFollowingSearch: () => void;

  initialize(): void {
    const { state } = this.options;
    this.forwardMode = null;
    this.selectedChatsCollection = new Backbone.Collection<ChatModel>();
    state.set({ hasPanelSelected: false });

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
    const title = t('sidebar-chats-chat');
    // Guests have no search.
    const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
    this.removeSubviews();
    this.$el.html(template({ title, noConnection: t('no-connection-chat-sidebar') }));
    this.renderSwitchSeveralChoiceChats();
    const { collection } = this;
    const rows = new PagedRowsView<ChatModel>({
      el: this.$('.js-scroll')[0],
      collection,
      order: collection.order,
      createRow: (chat) => this.createRow(chat),
      // The page that made this list asks for its first page.
      fetchNextPage: (isWished) => (isWished || collection.isChatsLoaded) && collection.fetchNextPageChats(),
      hasReachedEnd: () => collection.isReachedToEnd,
      texts: {
        title,
        noRows: t(isGuest ? 'no-chats-for-guest' : 'no-chats'),
        pageFailed: t('page-failed'),
        tryAgain: t('try-again'),
      },
    });
    this.setSubview('rows', rows.render());
    this.toggleSidebar();
    return this;
  }

  remove(options?: unknown): this {
    this.stopFollowingSearch();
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
