import Backbone from 'backbone';
import { CallHistoryView } from '../../calls';
import { ChatInfoPanelView } from '../../chat-info';
import { BaseView, layUnderEscapeClaims, onWindowResize, View } from '../../components/view';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { injector } from '../../core/injector';
import { DialogView, paintChatBackground } from '../../dialog';
import { CallHistoryChatModel } from '../../records/calls';
import {
  type AnyChat,
  type ChatModel,
  isInfoPanelOverChat,
  targetChoice,
  toggleChatInfoPanel,
} from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import type { PageState } from '../pageState';
import chatInitialTemplate from './chatInitialTemplate.hbs';
import chatMainTemplate from './chatMainTemplate.hbs';
import './ChatMainView.css';

const chats = channel('chats-channel');

interface MainOptions {
  activeTab: string;
  escapeEvent: string;
}

const isOwnChat = (chat: AnyChat) => chat.has('chatId') && chat.get('chatId') === chat.get('userId');

/** Beside the sidebar: the open chat with its info panel, one chat's calls, or the start view. It holds what it shows. */
@View({ className: 'chat-main__area' })
export class ChatMainView extends BaseView<AnyChat | undefined, MainOptions> {
  declare private state?: PageState;
  declare private selectedMessagesCollection: Backbone.Collection<MessageModel>;
  declare private infoPanel: ChatInfoPanelView;
  declare private mainView?: DialogView | CallHistoryView;
  declare private isRendered?: boolean;
  declare private readyTimer?: number;
  declare private letGo?: () => void;
  declare private stopFollowingSize: () => void;

  initialize(): void {
    this.selectedMessagesCollection = new Backbone.Collection<MessageModel>([], { comparator: 'created' });
    this.listenTo(eventBus, {
      [APP_EVENTS.CHAT_SELECTED]: this.handleRoomSelect,
      [APP_EVENTS.CALL_CONTACT_SELECTED]: this.handleCallSelect,
      [APP_EVENTS.DELETE_ROOM]: this.handleRoomRemove,
    });
    this.listenTo(chats, {
      [APP_EVENTS.MANAGER_PROFILE_POPUP]: (userID) => eventBus.trigger(APP_EVENTS.APP_USER_PROFILE_MODAL, userID),
    });
    this.listenTo(targetChoice.events, { begin: this.startChoice, end: () => this.coverInfoPanel(false) });
    this.listenTo(injector.get('settings.model'), 'change:gui', this.applyThemeInitialView);
    // Made after the subscriptions above, so that it hears of a selection when its place exists.
    this.infoPanel = new ChatInfoPanelView();
    this.stopFollowingSize = onWindowResize(() => this.onResizeWindow());
  }

  /** Shows the start view. The app state keeps its current chat, for the page to bring back. */
  render(options?: Pick<MainOptions, 'activeTab'>): this {
    Object.assign(this.options, options);
    if (this.state) this.stopListening(this.state);
    this.state = chats.request(APP_EVENTS.CHATS_STATE_REQUEST);
    this.listenTo(this.state, 'change:isSearching', () => this.model || this.renderInitialView());
    this.handleModelChange(undefined);
    return this;
  }

  handleRoomSelect(chat?: AnyChat, callback?: () => void): void {
    const showsCalls = this.model instanceof CallHistoryChatModel;
    if (chat?.roomID !== this.model?.roomID || showsCalls || (chat && isOwnChat(chat))) this.handleModelChange(chat);
    callback?.();
  }

  handleCallSelect(chat?: AnyChat, callback?: () => void): void {
    const showsDialog = this.model && !(this.model instanceof CallHistoryChatModel);
    if (chat?.roomID === this.model?.roomID && !showsDialog) return;
    this.handleModelChange(chat);
    if (!chat?.hasPhoneCallModel()) callback?.();
  }

  remove(options?: unknown): this {
    this.stopFollowingSize();
    this.letCallLeave();
    this.infoPanel.remove();
    this.removeMainView();
    this.letGo?.();
    return super.remove(options);
  }

  private handleModelChange(chat: AnyChat | undefined): void {
    const letGo = this.letGo;
    this.letGo = chat?.hold();
    this.removeMainView();
    this.model = chat;
    if (chat) this.renderChat(chat);
    else this.renderInitialView();
    letGo?.();
  }

  private renderChat(model: AnyChat): void {
    if (!this.isRendered) {
      this.$el.html(chatMainTemplate());
      this.infoPanel.setElement(this.$('.info-panel-inn'));
    }
    this.isRendered = true;
    chats.reply(APP_EVENTS.CHAT_MODEL, model);
    if (!(model instanceof CallHistoryChatModel)) eventBus.trigger(APP_EVENTS.APP_CURRENT_CHAT, model);
    layUnderEscapeClaims(this.options.escapeEvent);

    this.mainView = this.createMainView(model);
    this.$('#chat-dialog').append(this.mainView.el);
    this.mainView.render();

    if (appStateManager.state.get('modalConference')) {
      appStateManager.state.unset('modalConference');
      channel('app-channel').trigger(APP_EVENTS.CALL_CHAT_OPENED);
    }
    this.readyTimer = window.setTimeout(() => chats.trigger(APP_EVENTS.CHATS_READY));
  }

  private createMainView(model: AnyChat): DialogView | CallHistoryView {
    if (model instanceof CallHistoryChatModel) return new CallHistoryView({ model });
    return new DialogView({ model: model as ChatModel, selectedMessagesCollection: this.selectedMessagesCollection });
  }

  private removeMainView(): void {
    clearTimeout(this.readyTimer);
    appStateManager.removeEscapedEvent(this.options.escapeEvent);
    this.mainView?.remove();
    this.mainView = undefined;
    this.selectedMessagesCollection.set([]);
    chats.stopReplying(APP_EVENTS.CHAT_MODEL);
  }

  /** Emptied with the area, a call that is docked here would lose its buttons. */
  private letCallLeave(): void {
    const isDocked = this.$('#conference-modal-mode > .conference-modal').length > 0;
    if (isDocked) channel('app-channel').trigger(APP_EVENTS.APP_COLLAPSE_CALL_VIEW);
  }

  private renderInitialView(): void {
    const chatKey = this.state?.get('isSearching') ? 'chat-initial-select-chat-details' : 'chat-initial-select-chat';
    const messageKey = this.options.activeTab === 'calls' ? 'calls-history-initial-message' : chatKey;
    this.isRendered = false;
    this.infoPanel.resetModel();
    this.infoPanel.render();
    this.letCallLeave();
    this.$el.html(chatInitialTemplate({ messageKey }));
    this.applyThemeInitialView();
  }

  private applyThemeInitialView(): void {
    paintChatBackground(this.$('.chat-initial'));
  }

  private handleRoomRemove(room?: { roomID?: string }): void {
    if (!room?.roomID) return;
    // Also while another section hides it: it must not come back.
    if (room.roomID === appStateManager.getCurrentChatID()) appStateManager.resetCurrentChat();
    if (room.roomID === this.model?.roomID) this.render();
  }

  private onResizeWindow(): void {
    const isClosed = appStateManager.state.get('infoPanel')?.get('closed');
    if (isInfoPanelOverChat() && !isClosed) toggleChatInfoPanel(true);
  }

  private startChoice(): void {
    this.onResizeWindow();
    if (this.mainView instanceof DialogView) this.mainView.startForwardContent(targetChoice.isContactSharing);
    this.coverInfoPanel(true);
  }

  private coverInfoPanel(isCovered: boolean): void {
    this.$('.js-info-panel-cover').prop('hidden', !isCovered);
    this.$('.info-panel-inn, .info-panel-details').prop('inert', isCovered);
  }
}
