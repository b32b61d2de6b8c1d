import $ from 'jquery';
import { IpcDeeplinkEvent } from '../../../shared/channels/names';
import {
  holdKeysFor,
  isAnyTrapInSight,
  isFocusLost,
  isInField,
  leaveField,
  takeFocus,
  usersTurn,
} from '../../components/focus';
import { BaseView, layUnderEscapeClaims, View } from '../../components/view';
import { DragAndDropManager } from '../../composer';
import { offlineManager } from '../../connection/offline';
import { appStateManager } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHAT_RENDER_DIRECTION, CHAT_TYPES } from '../../core/consts';
import { getHostBridge, hostIpc } from '../../core/host';
import { loadRoomLeaveModalView } from '../../groups';
import { openDeleteConfirmationModal } from '../../message-actions';
import { CallHistoryChatModel, getCallManager } from '../../records/calls';
import {
  type AnyChat,
  ChatModel,
  ChatsCollection,
  ContactModel,
  closeRoom,
  currentChatService,
  type FoundMessageChatModel,
  isCallAboveChat,
  targetChoice,
  toggleChatInfoPanel,
} from '../../records/chats';
import {
  getSearchDialogMessageInitialized,
  type MessageModel,
  MessageSearchStore,
  setSearchDialogMessageInitialized,
} from '../../records/messages';
import { loginByLinkState } from '../../records/rooms';
import { ChatMainView } from '../main/ChatMainView';
import { createPageState, type PageState } from '../pageState';
import { showRefusal } from '../showRefusal';
import { AwaitedChatView } from './AwaitedChatView';
import template from './ChatContentView.hbs';
import { closeGlobalSearch, closeSearches } from './closeSearches';
import { coverFrame } from './coverFrame';
import { leaveVariant } from './leaveVariant';
import { type Section, type SectionLists, type Sidebar, sidebars } from './sidebars';
import './ChatContentView.css';

const ESCAPE_EVENT = 'roomLayout';
const RECORD_OF_SECTION = { chats: ChatModel, contacts: ContactModel, calls: CallHistoryChatModel };

const chats = channel('chats-channel');

const sectionOf = (tab?: string): Section => (tab === 'contacts' || tab === 'calls' ? tab : 'chats');

/** The page of the three sections: a sidebar, and beside it the open chat. Every chat is opened here. */
@View({
  id: 'main',
  className: 'chat-content',
  events: { 'keydown #chat-contacts': 'leaveHits' },
})
export class ChatContentView extends BaseView<undefined, { activeTab?: string }> {
  declare state: PageState;
  declare activeSidebar: Section;
  declare private sidebar?: Sidebar & { section: Section };
  declare private lists: SectionLists;
  declare private chatMainView: ChatMainView;
  declare private answerState: () => PageState;
  declare private awaited: AwaitedChatView;
  /** The last group that the user has asked to leave, until the question can be worded. */
  declare private toLeave?: AnyChat;

  initialize(): void {
    this.activeSidebar = sectionOf(this.options.activeTab);
    this.state = createPageState();
    this.lists = {};
    this.answerState = () => this.state;
    this.listenTo(targetChoice.events, 'begin end', () => coverFrame(targetChoice.isOn));
    this.listenTo(channel('search-channel'), {
      [APP_EVENTS.HEADER_SEARCH_ALL]: this.handleSearch,
      [APP_EVENTS.HEADER_SEARCH_CANCEL]: () => this.handleSearch(),
      [APP_EVENTS.HEADER_INPUT_BLUR]: this.enterList,
    });
    // First of all: no chat may open out of sight, and what is typed next is not for the one before.
    const leave = () => {
      // A chat that a link has led to comes late, and finds the keyboard in the search, where nobody has put it.
      if (usersTurn() || !isInField()) leaveField();
    };
    const goOn = () => {
      attention.uncover();
      leave();
    };
    // Not every way there is a request.
    this.listenTo(eventBus, APP_EVENTS.CHAT_SELECTED, leave);
    this.listenTo(chats, {
      [APP_EVENTS.CHAT_SELECT_REQUEST]: goOn,
      [APP_EVENTS.ROOM_NAVIGATE_REQUEST]: goOn,
      [APP_EVENTS.CHAT_MESSAGE_SELECT_REQUEST]: goOn,
    });
    this.listenTo(chats, {
      [APP_EVENTS.CHAT_SELECT_REQUEST]: this.handleSelectRequest,
      [APP_EVENTS.ROOM_NAVIGATE_REQUEST]: this.handleRoomNavigate,
      [APP_EVENTS.CHAT_MESSAGE_SELECT_REQUEST]: this.handleMessageSelectRequest,
      [APP_EVENTS.DELETE_MESSAGES_SELECTION]: ({ collection, callback }) =>
        openDeleteConfirmationModal(null, collection, callback),
    });
    this.listenTo(eventBus, {
      [APP_EVENTS.OPEN_JOIN_GROUP_MODAL]: () => this.openChatByLink(),
      // An upload tells of its message again when it ends, which may be long after.
      [APP_EVENTS.NEW_LOCAL_MESSAGE]: (_message, { isSentNow = false } = {}) => isSentNow && closeSearches(this.state),
      [APP_EVENTS.DELETE_ROOM]: this.handleRoomRemove,
      [APP_EVENTS.OPEN_LEAVE_GROUP]: this.renderRoomLeaveModal,
      [APP_EVENTS.CLOSE_CURRENT_DIALOG]: this.stepOut,
    });
    this.listenTo(channel('call-radio'), 'change', () => setTimeout(() => this.handleCallChange()));
    this.listenTo(channel('app-channel'), `escape.${ESCAPE_EVENT}`, this.handleEscape);
    chats.reply(APP_EVENTS.CHATS_STATE_REQUEST, this.answerState);
    this.chatMainView = new ChatMainView({ activeTab: this.activeSidebar, escapeEvent: ESCAPE_EVENT });
    this.awaited = new AwaitedChatView({ page: this.el });
    DragAndDropManager.init();
  }

  render(options?: { activeTab?: string }): this {
    if (options) this.activeSidebar = sectionOf(options.activeTab);
    if (!this.el.hasChildNodes()) {
      this.$el.html(template()).find('#chat-main').append(this.chatMainView.el, this.awaited.el);
    }
    targetChoice.cancel();
    this.removeZombieView();
    this.state = createPageState();
    this.chatMainView.render({ activeTab: this.activeSidebar });
    this.renderSidebar();
    getHostBridge()?.renderTopBar();
    hostIpc.send(IpcDeeplinkEvent.signInByLinkReadyToHandle);
    return this;
  }

  /** Opens the listed record of the chat's room where there is one. The row of the given one turns active too. */
  handleSelectRequest(chosen: ChatModel): void {
    const chat = this.listed(chosen.roomID) ?? chosen;
    // Ticked chats get it from where it began. This request is no tick, and leads away from there.
    if (targetChoice.hasPanelSelected) targetChoice.cancel();
    if (this.refuses(chat)) return;
    if (chat.checkIsSelfChat()) chat.set({ chatType: CHAT_TYPES.PERSONAL });
    const wasOpen = this.isOpen(chat.roomID);
    targetChoice.takeDraftText();
    this.markOpen(chat, chosen);
    if (wasOpen) this.handOver();
    else eventBus.trigger(APP_EVENTS.CHAT_SELECTED, chat, () => this.handOver());
  }

  handleMessageSelectRequest(found: FoundMessageChatModel): void {
    const listed = this.listed(found.roomID);
    if (this.refuses(listed ?? found)) return;
    const message = found.get('message') as MessageModel;
    const wasOpen = this.isOpen(found.roomID);
    targetChoice.takeDraftText();
    this.markOpen(listed ?? found, found);
    if (wasOpen) {
      eventBus.trigger(APP_EVENTS.GO_TO_MESSAGE, message);
    } else {
      if (listed) appStateManager.setMessageToGo(message);
      eventBus.trigger(APP_EVENTS.CHAT_SELECTED, listed ?? found);
    }
    this.handOver();
  }

  handleRoomNavigate({ roomID, hasFavoritesChat = false }: { roomID: string; hasFavoritesChat?: boolean }): void {
    const isCalls = this.activeSidebar === 'calls';
    const open = (chat: AnyChat) => {
      // The composer that holds the forward's text is about to go.
      targetChoice.cancel();
      this.markOpen(chat);
      if (isCalls) this.state.set({ activeRoomID: null });
      eventBus.trigger(isCalls ? APP_EVENTS.CALL_CONTACT_SELECTED : APP_EVENTS.CHAT_SELECTED, chat);
    };
    const listed = this.listed(roomID);
    if (listed) {
      open(listed);
      return;
    }
    const Record = hasFavoritesChat ? ChatModel : RECORD_OF_SECTION[this.activeSidebar];
    const record = new Record({ roomID }) as AnyChat;
    this.awaited.fetch(record, () => {
      if (hasFavoritesChat) record.set({ chatType: CHAT_TYPES.PERSONAL });
      if (record.has('chatType')) open(this.listed(roomID) ?? record);
      // A notice may lead to a group that the user has left on another device.
      else showRefusal('chat-is-gone');
    });
  }

  openChatByLink(): void {
    const { isChatOpenedByLink, roomID } = loginByLinkState.read();
    if (this.activeSidebar !== 'chats' || isChatOpenedByLink === undefined || isChatOpenedByLink) return;
    if (roomID && !this.isOpen(roomID)) {
      const chat = new ChatModel({ roomID });
      this.awaited.fetch(chat, () => {
        if (!chat.hasServerEntry) return;
        // Nobody has picked this chat for what is being forwarded.
        targetChoice.cancel();
        chats.trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
      });
    }
    loginByLinkState.merge({
      chatModel: undefined,
      linkUrl: undefined,
      isChatOpenedByLink: true,
      isJoinGroupByLinkCompleted: true,
      roomID: null,
    });
  }

  /** Back to the list as it was. Only the next Escape is meant for the open chat. */
  leaveHits(event: JQuery.KeyDownEvent): void {
    if (event.key !== 'Escape' || !(this.state.get('isSearching') || getSearchDialogMessageInitialized())) return;
    event.stopPropagation();
    closeSearches(this.state);
    this.goOn();
  }

  /** On a slow server the user may have gone on to another question, whose place this one must not take. */
  async renderRoomLeaveModal(chat: AnyChat): Promise<void> {
    this.removeSubview('leave');
    this.toLeave = chat;
    const [RoomLeaveModalView, variant] = await holdKeysFor(
      Promise.all([loadRoomLeaveModalView(), leaveVariant(chat)]),
    );
    const isAwaited = this.toLeave === chat && !isAnyTrapInSight();
    if (!variant || !isAwaited || !this.sidebar || chat.hasEnded) return;
    const modal = new RoomLeaveModalView({ model: chat, findVariant: () => leaveVariant(chat, true) });
    this.setSubview('leave', modal);
    modal[variant]();
    if (variant === 'render') $('#main-modal').append(modal.el);
  }

  closeCurrentChat(): void {
    targetChoice.cancel();
    this.markOpen();
    appStateManager.resetCurrentChat();
    this.chatMainView.render();
    // What had the focus may have gone with the chat, and the keys must go on working.
    if (isFocusLost()) this.focusList();
  }

  remove(options?: unknown): this {
    DragAndDropManager.remove();
    targetChoice.cancel();
    this.removeZombieView();
    for (const list of Object.values(this.lists)) list.release();
    this.awaited.remove();
    this.chatMainView.remove();
    chats.stopReplying(APP_EVENTS.CHATS_STATE_REQUEST, this.answerState);
    return super.remove(options);
  }

  private renderSidebar(): void {
    const section = this.activeSidebar;
    const known = this.lists[section];
    // Before there are rows: what is only refreshed shows no loader.
    known?.resume();
    const sidebar = { section, ...sidebars[section](this.state, this.lists) };
    this.sidebar = sidebar;
    for (const view of sidebar.views) {
      view.render();
      this.$('#chat-contacts').append(view.el);
    }
    // The layout puts a new page into the document only after its first render.
    queueMicrotask(() => offlineManager.handleShowStatus());

    const begin = (hasChats: boolean) => {
      if (this.sidebar !== sidebar) return;
      if (hasChats) this.openChatByLink();
      void this.restoreCurrentChat();
    };
    // Also a known list leaves the word to whoever has changed the section, and may be about to open another one.
    const firstPage: PromiseLike<unknown> = known
      ? Promise.resolve()
      : sidebar.collection.fetch({ remove: false, direction: CHAT_RENDER_DIRECTION.APPEND });
    firstPage.then(
      () => begin(true),
      () => begin(false),
    );
  }

  private removeZombieView(): void {
    const { sidebar } = this;
    this.sidebar = undefined;
    this.markOpen();
    for (const view of sidebar?.views ?? []) view.remove();
    if (!sidebar) return;
    const { collection, section } = sidebar;
    if (collection.length > 0) {
      collection.pause();
      return;
    }
    collection.release();
    delete this.lists[section];
  }

  /** The open chat comes back after a change of section, or opens because another screen has made it the current one. */
  private async restoreCurrentChat(): Promise<void> {
    const { sidebar } = this;
    const isWanted = () => this.sidebar === sidebar && !this.state.get('activeRoomID');
    if (this.activeSidebar === 'calls' || !appStateManager.isCurrentChat() || !isWanted()) return;
    const current =
      this.listed(appStateManager.getCurrentChatID()) ??
      (await currentChatService.getCurrentChatPromise().catch(() => undefined));
    if (!current || !isWanted() || this.awaited.isAwaited) return;
    const chat = this.listed(current.roomID) ?? current;
    this.markOpen(chat);
    eventBus.trigger(APP_EVENTS.CHAT_SELECTED, chat);
  }

  /** Ends the choice when the chat cannot be written into, and answers whether it did. */
  private refuses(chat: ChatModel): boolean {
    // Without a composer there, the text that travels with a forward would be lost.
    if (!targetChoice.isOn || chat.canWrite()) return false;
    if (targetChoice.isForwarding) {
      showRefusal('layout-forwarding-error');
    }
    targetChoice.refuse();
    return true;
  }

  private handOver(): void {
    if (targetChoice.isForwarding) closeSearches(this.state);
    if (targetChoice.isContactSharing) closeGlobalSearch(this.state);
    targetChoice.handOver();
  }

  /** Never a contact: it knows less of its chat than any other record does. */
  private listed(roomID: string | null | undefined): ChatModel | undefined {
    const collection = this.sidebar?.collection;
    return (collection instanceof ChatsCollection && collection.getModelByRoomID(roomID ?? '')) || undefined;
  }

  private isOpen(roomID: string | null): boolean {
    return Boolean(roomID) && roomID === this.state.get('activeRoomID') && roomID === this.chatMainView.model?.roomID;
  }

  /** Makes these records of one room the only active ones. None closes the room. */
  private markOpen(...records: AnyChat[]): void {
    const roomID = records[0]?.roomID ?? null;
    const shown = this.chatMainView.model;
    this.awaited.giveUp();
    closeRoom(this.state.get('activeRoomID') ?? shown?.roomID, [...records, shown?.roomID === roomID && shown]);
    this.state.set({ activeRoomID: roomID });
    for (const record of records) record.set({ isActive: true });
  }

  private handleSearch(text?: string): void {
    this.state.set({ isSearching: Boolean(text), searchString: text });
    setSearchDialogMessageInitialized(false);
  }

  private handleRoomRemove(room?: { roomID?: string }): void {
    if (!room?.roomID) return;
    if (MessageSearchStore.getState().searchData?.roomId === room.roomID) setSearchDialogMessageInitialized(false);
    if (room.roomID !== this.state.get('activeRoomID')) return;
    targetChoice.cancel();
    this.markOpen();
    setTimeout(() => this.focusList());
  }

  /** The button that has hung up goes with its call. Not every chat has a text field, and no call history. */
  private handleCallChange(): void {
    if (!getCallManager().isCalling) this.goOn();
  }

  /** Where what had the keyboard has gone: in the text, if there is a chat to write in. */
  private goOn(): void {
    if (isFocusLost()) this.focusComposer();
    if (isFocusLost()) this.focusList();
  }

  private focusComposer(): void {
    this.$('#chat-dialog .js-message-text').focusEnd();
  }

  /** The open row or hit, or the one that Tab reaches. */
  private enterList(): void {
    const rows = ['li[aria-current="true"]', 'li[tabindex="0"]', '.found-message'].flatMap((row) =>
      this.$(`#chat-contacts ${row}`).toArray(),
    );
    // Behind a search the list keeps its size, and is only invisible.
    takeFocus(rows.find((row) => row.checkVisibility({ visibilityProperty: true })));
  }

  /** The list and no row of it: whoever was writing would open the next chat with a key, and go on writing there. */
  private focusList(): void {
    takeFocus(this.$('#chat-contacts .js-scroll')[0]);
  }

  /** What stands before the chat goes first: the search in it, or a docked call that lies above it and becomes small. */
  private stepOut(): void {
    if (getSearchDialogMessageInitialized()) setSearchDialogMessageInitialized(false);
    else if (isCallAboveChat()) toggleChatInfoPanel(true);
    else {
      this.closeCurrentChat();
      return;
    }
    layUnderEscapeClaims(ESCAPE_EVENT);
  }

  private handleEscape({ target }: KeyboardEvent): void {
    // A call lies over the whole page.
    if (this.el.closest('[inert]')) {
      layUnderEscapeClaims(ESCAPE_EVENT);
      return;
    }
    const isInCall = target instanceof Element && target.closest('.conference') !== null;
    const isWriting = target instanceof HTMLTextAreaElement || (target as HTMLElement | null)?.isContentEditable;
    if (!isWriting && !isInCall && !targetChoice.isOn && !appStateManager.getCurrentContainer()) {
      this.stepOut();
      return;
    }
    layUnderEscapeClaims(ESCAPE_EVENT);
    // In its field the composer takes the key itself.
    if (!isWriting) targetChoice.cancel();
    // From a call beside the chat the key leads back to the text.
    if (isInCall) this.focusComposer();
  }
}
