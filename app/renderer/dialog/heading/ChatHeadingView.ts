import { ChatHeadingCallButtonView } from '../../calls';
import { View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { HeadingView } from '../../contacts';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { SearchButtonView } from '../../message-search';
import { getCallManager } from '../../records/calls';
import type { ChatModel } from '../../records/chats';
import typingIndicator from './typingIndicator.hbs';

/** The bar above the open chat: who it is, who types, and the chat's tools. */
@View({ className: 'heading heading--border heading--main' })
export class ChatHeadingView extends HeadingView<ChatModel> {
  initialize(): void {
    super.initialize();
    this.listenTo(this.model.typingUsers, 'update change reset', this.toggleTypingUsers);
  }

  protected addTools(): void {
    this.addTool('call', new ChatHeadingCallButtonView({ model: this.model, callManager: getCallManager() }));
    if (!canSearchIn(this.model)) return;
    const { chatType, chatId } = this.model.attributes;
    this.addTool('search', new SearchButtonView({ chatType, _id: chatId, roomID: this.model.roomID }));
  }

  protected showChat(): void {
    super.showChat();
    this.toggleTypingUsers();
  }

  private toggleTypingUsers(): void {
    const isTyping = this.model.typingUsers.length > 0 && !this.model.hasGuestActionsForbidden();
    this.$('.js-heading-text-typing').remove();
    this.$('.js-heading-status').prop('hidden', isTyping);
    if (isTyping) this.$('.js-heading-title').append(typingIndicator(this.model.getTypingText({})));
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
