/*
 * Draws the sidebar: the title, the offline note, the switch for choosing several chats, and the
 * rows, which `PagedRowsView` lays out from `collection.order` while asking back here for rows and
 * pages. Whether the sidebar is visible depends on the page's state and on the message search.
 * While targets are being chosen, `targetChoice` reports begin, change and end; the list then
 * moves the personal chat and takes in ticked chats that it lacked. The end puts the personal chat
 * back and hands the added ones to `removeUnused`.
 */
import { SwitchComponent, SwitchInputModel } from '../../components/controls/switch';
import type { Popup } from '../../components/popup';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { PagedRowsView } from '../../contacts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { USER_TYPES } from '../../core/consts';
import { type ChatModel, type ChatsCollection, targetChoice } from '../../records/chats';
import { getSearchDialogMessageInitialized, MessageSearchStore } from '../../records/messages';
import type { PageState } from '../pageState';
import { showPinningFailure } from '../pinning/showPinningFailure';
import { ChatListItemView } from '../row/ChatListItemView';
import template from './ChatListView.hbs';
import { chatListTranslations } from './chatListTranslations';
import { inFirstPlacePersonalChat, removeUnused } from './inFirstPlacePersonalChat';
import './ChatListView.css';

/** The sidebar of the chats. The collection follows the server; this draws what is in sight, and asks for pages. */
@View({
  tagName: 'section',
  className: 'contacts',
})
export class ChatListView extends BaseView<undefined, { state: PageState }> {
  declare collection: ChatsCollection;
  /**
   * Set only while a choice is running; calling it undoes the move.
   */
  declare private toDefaultPlacePersonalChat?: () => void;
  /** Listed because a search has found them and the user has ticked them. */
  declare private offeredRoomIDs: Set<string>;
  /**
   * This subscription does not go through `listenTo`, so `remove` has to end it by hand.
   */
  declare private stopFollowingSearch: () => void;

  /**
   * The set is created here, before the listeners, because a field that is only declared has no
   * initial value.
   */
  initialize(): void {
    this.offeredRoomIDs = new Set();
    this.listenTo(this.options.state, 'change:isSearching', this.toggleSidebar);
    this.listenTo(targetChoice.events, { begin: this.startChoice, change: this.followChoice, end: this.endChoice });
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
    // The old subviews go before the template replaces the elements they sit in.
    this.removeSubviews();
    this.$el.html(template({ title, noConnection: t('no-connection-chat-sidebar') }));
    // Needs `#select-multiple` from the template, so it comes after the line that draws it.
    this.renderSwitchSeveralChoiceChats();
    const { collection } = this;
    // Until `isChatsLoaded` is true, `fetchNextPage` asks for nothing unless it is called with
    // `isWished`.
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
    // A list that is drawn while a search is open must start out hidden.
    this.toggleSidebar();
    return this;
  }

  remove(options?: unknown): this {
    this.stopFollowingSearch();
    return super.remove(options);
  }

  private createRow(model: ChatModel): ChatListItemView {
    return new ChatListItemView({ model, showPopup: (popup: Popup) => this.showPopup(popup) });
  }

  /** Menus and dialogs belong to the list: a row goes as soon as it is out of sight. */
  private showPopup(popup: Popup): void {
    // The former popup is removed first, so at most one is open.
    this.removeSubview('popup');
    this.setSubview('popup', popup);
    popup.open();
  }

  /**
   * Either source is enough to hide the list. Both are read afresh, so it does not matter which of
   * them has changed.
   */
  private toggleSidebar(): void {
    const isHidden = this.options.state.get('isSearching') || getSearchDialogMessageInitialized();
    this.$el.toggleClass('contacts--hidden', isHidden);
  }

  private renderSwitchSeveralChoiceChats(): void {
    const model = new SwitchInputModel({
      title: chatListTranslations().t('select-multiple-chats-sidebar'),
      classTitle: 'info-panel-settings__title',
      // The switch passes the wish on to `targetChoice`, and `showSwitch` sets its position from
      // there.
      onToggle: (isOn: boolean) => targetChoice.switchSeveral(isOn),
    });
    const control = new SwitchComponent({ model }).render();
    this.setSubview('switch', control);
    this.$('#select-multiple').append(control.el);
  }

  private showSwitch(): void {
    this.$('.several_messages').prop('hidden', !targetChoice.isOn);
    this.getSubview<SwitchComponent>('switch')?.setCheck(targetChoice.hasPanelSelected);
  }

  private startChoice(): void {
    // `??=` keeps the first undo. A second begin without an end would otherwise record the moved
    // place as the original one.
    this.toDefaultPlacePersonalChat ??= inFirstPlacePersonalChat(this.collection);
    this.showSwitch();
  }

  private followChoice(): void {
    this.showSwitch();
    for (const chat of targetChoice.targets) this.listTicked(chat);
  }

  /** One that a search has found may not be listed yet. It comes to the top, as what is new does. */
  private listTicked(chat: ChatModel): void {
    const { roomID } = chat;
    // Skipping chats that are already listed keeps `offeredRoomIDs` to those added here, so that
    // the end of the choice cannot touch a chat that was there before.
    if (!roomID || this.collection.getModelByRoomID(roomID)) return;
    this.offeredRoomIDs.add(roomID);
    // A private chat also needs the id of the other person; for a group the second argument is
    // undefined.
    this.collection.addNewChat(roomID, chat.isPrivateChat() ? chat.get('chatId') : undefined);
  }

  private endChoice(): void {
    this.toDefaultPlacePersonalChat?.();
    this.toDefaultPlacePersonalChat = undefined;
    // Goes by the recorded ids, and the set is emptied afterwards so that the next choice starts
    // without them.
    for (const roomID of this.offeredRoomIDs) removeUnused(this.collection, roomID);
    this.offeredRoomIDs.clear();
    this.showSwitch();
  }
}
