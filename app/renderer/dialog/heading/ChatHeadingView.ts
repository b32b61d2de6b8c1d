import type Backbone from 'backbone';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { chatKindIcon, showChatAvatar } from '../../contacts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { findCallManager } from '../../records/calls';
import { type ChatModel, toggleChatInfoPanel } from '../../records/chats';
import { ChatHeadingCallButtonView } from './ChatHeadingCallButtonView';
import template from './ChatHeadingView.hbs';
import { headingParts } from './headingParts';
import typingIndicator from './typingIndicator.hbs';
import './ChatHeadingView.css';

/** The bar above the open chat: who it is, who types, and the chat's tools. */
@View({ className: 'heading heading--border heading--main' })
export class ChatHeadingView extends BaseView<ChatModel> {
  initialize(): void {
    this.listenTo(this.model, 'change:user change:room change:isReadOnly change:isMuted', this.showChat);
    this.listenTo(this.model.typingUsers, 'update change reset', this.toggleTypingUsers);
    this.listenTo(eventBus, APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST, this.handleInfoPanelStateChange);
  }

  render(): this {
    this.removeSubviews();
    this.$el.html(template({}));
    this.addCallButton();
    this.addSearchButton();
    this.showChat();
    this.handleInfoPanelStateChange();
    return this;
  }

  @Event('click .js-info-panel-switch')
  toggleInfoPanel(): void {
    toggleChatInfoPanel();
  }

  private showChat(): void {
    const [avatar] = this.$('.js-heading-avatar');
    if (!avatar) return;
    const { title, description } = this.model.getChatInfo();
    showChatAvatar(avatar, this.model);
    this.$('.js-heading-name')
      .text(title ?? '')
      .attr('data-melbo-title', title ?? null);
    this.$('.js-heading-desc').text(description ?? '');
    this.$('.js-heading-kind').html(chatKindIcon(this.model));
    this.toggleTypingUsers();
  }

  private toggleTypingUsers(): void {
    const isTyping = this.model.typingUsers.length > 0 && !this.model.hasGuestActionsForbidden();
    this.$('.js-heading-text-typing').remove();
    this.$('.js-heading-status').prop('hidden', isTyping);
    if (isTyping) this.$('.js-heading-title').append(typingIndicator(this.model.getTypingText({})));
  }

  private handleInfoPanelStateChange(): void {
    const state = channel('app-channel').request<Backbone.Model>(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
    const isOpen = !state?.get('closed');
    this.$('.js-info-panel-switch')
      .toggleClass('heading-tools__link--active', isOpen)
      .attr('aria-expanded', String(isOpen));
  }

  private addCallButton(): void {
    const callManager = findCallManager();
    if (!callManager) return;
    const button = new ChatHeadingCallButtonView({ model: this.model, callManager });
    this.registerSubview('call', button);
    this.$('.heading-tools').prepend(button.render().el);
  }

  private addSearchButton(): void {
    const { SearchButtonView } = headingParts;
    if (!SearchButtonView || !canSearchIn(this.model)) return;
    const { chatType, chatId } = this.model.attributes;
    const button = new SearchButtonView({ chatType, _id: chatId, roomID: this.model.roomID });
    this.registerSubview('search', button);
    button.render();
    this.$('.heading-tools').prepend(button.el);
  }
}

function canSearchIn(chat: ChatModel): boolean {
  return (
    compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPPORT_SEARCH_MESSAGES_IN_DIALOG) &&
    loginUserManager.getUserType() !== USER_TYPES.EXTERNAL &&
    !chat.isSystemChat() &&
    !chat.hasGuestActionsForbidden() &&
    !chat.isWaitingForJoinApprove()
  );
}
