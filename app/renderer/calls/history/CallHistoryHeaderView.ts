import { View } from '../../components/view';
import { HeadingView } from '../../contacts';
import { Event } from '../../core/mvc';
import { type CallHistoryChatModel, getCallManager, goToChat } from '../../records/calls';
import { ChatHeadingCallButtonView } from '../call-button/ChatHeadingCallButtonView';
import { callHistoryHeaderTexts } from './callHistoryHeaderTexts';
import goToChatButton from './goToChatButton.hbs';

/** The bar above the calls of one chat: who it is, the way to the chat itself, and its call control. */
@View({ className: 'heading heading--border heading--main' })
export class CallHistoryHeaderView extends HeadingView<CallHistoryChatModel> {
  protected addTools(): void {
    const { t } = callHistoryHeaderTexts();
    this.$('.heading-tools').prepend(
      goToChatButton({ title: t('chat-heading-tooltip-go-to-chat-call-history-header') }),
    );
    const pickerTexts = {
      title: t('select-call-members-history-header'),
      cancel: t('cancel-call-history-header'),
      call: t('call-up-call-history-header'),
    };
    this.addTool(
      'call',
      new ChatHeadingCallButtonView({ model: this.model, callManager: getCallManager(), pickerTexts }),
    );
  }

  @Event('click .js-btn-go-to-chat')
  handleChatOpen(): void {
    goToChat(this.model);
  }
}
