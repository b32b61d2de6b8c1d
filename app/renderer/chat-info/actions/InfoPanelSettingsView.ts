/*
 * Draws the buttons that act on one chat and carries out what they ask for. offeredActions decides
 * which entries apply, and showEntries either rebuilds the list or only refreshes its texts,
 * counts and hidden state. The hook names in those entries match the selectors of the click
 * handlers here. One count of requests is made at the start, lent to the members panel, the
 * requests view and the settings window, and released when the list is removed. Deletions go
 * through removeChat, which asks before it acts.
 */
import { BaseView, View } from '../../components/view';
import { offlineManager } from '../../connection/offline';
import { userApiService } from '../../connection/rest';
import { ask, untilEvent } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { CASES, PAGE_NAMES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase, navigateToChats } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import {
  editableRoomOf,
  GroupSettingsModalLoader,
  loadAccessRequestsView,
  loadGroupMembersPanelView,
} from '../../groups';
import { CallHistoryChatModel, deleteRoomOf } from '../../records/calls';
import { type AnyChat, showDeletionFailure, untilChatGoes, untilDemotion } from '../../records/chats';
import { AccessRequestCountModel } from '../../records/rooms';
import type { ShowDetails } from '../details/InfoPanelDetailsView';
import { InfoPanelSharedChatsView } from '../shared-chats/InfoPanelSharedChatsView';
import infoPanelSettingsTemplate from './infoPanelSettingsTemplate.hbs';
import { offeredActions } from './offeredActions';
import './InfoPanelSettingsView.css';

/** The actions at the foot of the info panel. It owns the room's one count of requests. */
@View({ tagName: 'ul', className: 'info-panel-settings__list' })
export class InfoPanelSettingsView extends BaseView<
  AnyChat,
  { showDetailsWrapper?: ShowDetails; isUserProfile?: boolean }
> {
  declare private accessRequestsCount: AccessRequestCountModel;
  /** It goes with the session, not with this list: a save may have the panel drawn anew before it has ended. */
  declare private settingsModal?: GroupSettingsModalLoader;
  /**
   * Names drawn last, joined by commas. It starts undefined, so even an empty list, whose names
   * join to '', counts as new and is drawn once.
   */
  declare private shownNames?: string;
  /**
   * Set on removal and read after each awaited load, when this view may be gone already.
   */
  declare private isRemoved?: boolean;

  initialize(): void {
    const chat = this.model;
    // Made for private chats too, so that rendering, lending and releasing it need no check of the
    // chat's kind.
    this.accessRequestsCount = new AccessRequestCountModel({ roomID: chat.roomID ?? '' });
    this.listenTo(channel('group-media'), APP_EVENTS.CHATS_SHARED_OPEN, this.toggleSharedChats);
    // The last message matters because a private chat without one has its deletion hidden.
    this.listenTo(chat, 'change:room change:isReadOnly change:lastMessage', this.showEntries);
    if (!chat.isRoomOrChannel()) return;

    chat.getChatUsers();
    this.listenTo(this.accessRequestsCount, 'change:count', this.showEntries);
    this.listenTo(chat, 'change:room.link change:room.userStatus', this.fetchRequestsCount);
    // The count may have changed while the connection was down, and no event told of it.
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, this.fetchRequestsCount);
  }

  /**
   * Lends the count and keeps ownership: it ends with this list, so a borrower must not release
   * it.
   */
  getRequestsCount(): AccessRequestCountModel {
    return this.accessRequestsCount;
  }

  /**
   * Draws without waiting for the request: for a room, a count that arrives later comes in through
   * change:count. The section is announced last, when its entries are in place.
   */
  render(): this {
    this.fetchRequestsCount();
    this.showEntries();
    eventBus.trigger(APP_EVENTS.CHATS_SHARED_OPENED);
    return this;
  }

  /**
   * Reached by a click and by the group-media channel alike. Where no frame was passed in, the
   * optional call also skips building the view, so none is left without an owner.
   */
  @Event('click .js-shared-chats')
  toggleSharedChats(): void {
    const { model, isUserProfile, showDetailsWrapper } = this.options;
    if (isUserProfile) return;
    showDetailsWrapper?.(localizationManager.get('general-chats'), new InfoPanelSharedChatsView({ model }));
  }

  @Event('click .js-share-contact')
  toggleShareContact(): void {
    const chats = channel('chats-channel');
    // A change of section takes this panel down, and with it its hold on the record.
    const letGo = this.model.hold();
    // Lets go of the record only after the listeners have had it.
    const start = () => {
      chats.trigger(APP_EVENTS.CONTACT_SHARE_START, this.model);
      letGo();
    };
    // Registered before navigating, so that a page which gets ready during the call is not missed.
    chats.once(APP_EVENTS.CHATS_READY, start);
    if (navigateToChats() === PAGE_NAMES.CHATS) {
      // The page is already there, so the waiting listener goes first; otherwise a later ready
      // event would start the sharing again.
      chats.off(APP_EVENTS.CHATS_READY, start);
      start();
    } else if (!appStateManager.isCurrentChat()) {
      this.openInChats();
    }
  }

  @Event('click .js-group-members')
  async toggleGroupMembers(): Promise<void> {
    const GroupMembersPanelView = await loadGroupMembersPanelView();
    // The list may have been removed while the module loaded, and a panel made now would borrow a
    // released count.
    if (this.isRemoved) return;
    const { model, accessRequestsCount } = this;
    const panel = new GroupMembersPanelView({ model, accessRequestsCount });
    this.options.showDetailsWrapper?.(this.named('chat-members', CASES.GENITIVE), panel);
  }

  @Event('click .js-access-requests')
  async toggleAccessRequests(): Promise<void> {
    const AccessRequestsView = await loadAccessRequestsView();
    const { model: chat, accessRequestsCount } = this;
    // The right is checked after the load, since it may have been withdrawn in the meantime.
    if (this.isRemoved || !chat.hasAdmin()) return;
    const options = { roomID: chat.roomID ?? '', accessRequestsCount, isLinkExpired: chat.isLinkExpired() };
    const title = localizationManager.get('access-requests');
    // The frame closes by itself once the user is no longer an admin.
    const frame = { hasActionButton: true, until: untilDemotion(chat) };
    this.options.showDetailsWrapper?.(title, new AccessRequestsView(options), frame);
  }

  @Event('click .js-room-edit')
  editRoom(): void {
    // A second click does nothing while the window is still shown.
    if (offlineManager.showStatus || this.settingsModal?.isRendered) return;
    const { model: chat, accessRequestsCount } = this;
    const options = { model: editableRoomOf(chat), accessRequestsCount, excludeRoomIds: [chat.roomID ?? ''] };
    this.settingsModal = new GroupSettingsModalLoader({ ...options, isCreate: false }).open();
  }

  @Event('click .js-room-leave')
  leaveRoom(): void {
    // Only announces the wish, along with the chat; whoever listens on the bus does the rest.
    if (!offlineManager.showStatus) eventBus.trigger(APP_EVENTS.OPEN_LEAVE_GROUP, this.model);
  }

  @Event('click .js-room-delete')
  deleteRoom(): void {
    const named = (key: string) => this.named(key, CASES.ACCUSATIVE);
    this.removeChat(named('remove-modal-title'), named('details-info-remove-message'), () => deleteRoomOf(this.model));
  }

  @Event('click .js-private-chat-delete')
  deletePrivateChat(): void {
    this.clearHistory('remove-chat-modal-title', 'remove-chat-modal-message');
  }

  @Event('click .js-personal-chat-delete')
  deleteFavoritesRoom(): void {
    this.clearHistory('remove-favorites-modal-title', 'remove-favorites-modal-message');
  }

  /**
   * The flag comes first, so that a load still under way finds it set whenever it ends.
   */
  remove(): this {
    this.isRemoved = true;
    this.accessRequestsCount.release();
    return super.remove();
  }

  /** That page is ready once it shows a chat. */
  private openInChats(): void {
    const { model } = this;
    // A call history record is converted first. The converted one is made here and so released
    // here, while the view's own model is left alone.
    const chat = model instanceof CallHistoryChatModel ? model.toChatModel() : model;
    appStateManager.updateCurrentChat(chat);
    // As the current chat it lives on.
    if (chat !== model) chat.release();
  }

  private named(key: string, form: number): string {
    return getFormattedStrWithChatTypeCase(this.model.isReadOnlyChatWithout(), key, form);
  }

  private fetchRequestsCount(): void {
    // Without a waiting room nothing is fetched, and the count stays as it was.
    if (this.model.isWaitingRoomAvailable()) this.accessRequestsCount.fetch();
  }

  /** The buttons stay for as long as the same are offered: one of them may hold the focus, or get it back. */
  private showEntries(): void {
    const entries = offeredActions(this.model, this.accessRequestsCount.get('count'));
    // For a plain member of a room this gives 'group-members,room-leave'. Hidden entries count
    // too, so hiding or showing one does not rebuild the list.
    const names = entries.map(({ name }) => name).join();
    if (names !== this.shownNames) {
      this.shownNames = names;
      // Fired before the old buttons go: an open question from removeChat ends on it, as the
      // button it came from is about to disappear.
      this.trigger('redraw');
      this.$el.html(infoPanelSettingsTemplate({ entries }));
    }
    // Entries and elements are paired by position, so the template must give one top-level element
    // per entry, in the same order.
    for (const [index, { title, count, isHidden = false }] of entries.entries()) {
      const $item = this.$el.children().eq(index).prop('hidden', isHidden);
      $item.find('.info-panel-settings__title').text(title);
      // A missing count leaves the place empty, but 0 is written out.
      $item.find('.info-panel-settings__count').text(count ?? '');
    }
  }

  private clearHistory(titleKey: string, messageKey: string): void {
    // The room is read when the user has agreed, not when the question opens.
    const action = () => userApiService.deletePersonalChat(this.model.roomID ?? '', undefined, showDeletionFailure);
    this.removeChat(localizationManager.get(titleKey), localizationManager.get(messageKey), action);
  }

  /**
   * Offline it does not even ask. The question also ends when this list is removed or redrawn, or
   * when the chat goes, so that nobody confirms something no longer on offer.
   */
  private async removeChat(title: string, message: string, remove: () => unknown): Promise<void> {
    if (offlineManager.showStatus) return;
    const isSure = await ask({
      title,
      subtitle: this.model.getChatInfo().title,
      message,
      optionalClass: 'popup--room-delete',
      answers: [{ title: localizationManager.get('delete'), isDanger: true }],
      until: [untilEvent(this, 'remove redraw'), untilChatGoes(this.model.roomID)],
    });
    // The result is not awaited, so a remove function has to report its own failure, as
    // clearHistory does through its callback.
    if (isSure) remove();
  }
}
