/*
 * Shows the room's preview and turns the answer into one of three paths: a request for access, a
 * direct join, or nothing but the first sign-in greeting. Submitting and cancelling both end the
 * pending question through markAnswered. After a submit the greeting is left to the functions of
 * joinRoom, which give it when the chat opens.
 */
import { BasePopupView, type PopupEvent } from '../../components/popup';
import { View } from '../../components/view';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { greetFirstSignIn, loginByLinkState, type RoomSummary } from '../../records/rooms';
import { JoinGroupInfoView } from './JoinGroupInfoView';
import joinGroupModalTemplate from './joinGroupModalTemplate.hbs';
import { askToJoin, joinByLinkCode } from './joinRoom';
import './JoinGroupModalView.css';

export interface JoinOptions {
  chat: RoomSummary;
  link: string;
  isAccessByRequest?: boolean | null;
}

/** Asks whether to join the room behind a link. Until it is answered it comes back at every start. */
@View({ className: 'popup-layout', escapeEvent: 'joinGroupModal', enterSubmittedEvent: 'joinGroupModal' })
export class JoinGroupModalView extends BasePopupView<undefined, JoinOptions> {
  render(): this {
    const { chat } = this.options;
    // The info view sits on an element of the template, so the old one goes before the markup is
    // replaced and a new one is made afterwards.
    this.removeSubviews();
    this.$el.html(joinGroupModalTemplate({ isAccessByRequest: this.needsApproval, isReadOnly: chat.readOnly }));
    this.setSubview('info', new JoinGroupInfoView({ el: this.$('.js-group-info'), chat }).render());
    return this;
  }

  @Event('click .js-submit-btn')
  handleSubmit(event?: PopupEvent): void {
    // The override is there to carry the click binding; the work stays with the base class.
    super.handleSubmit(event);
  }

  @Event('click .js-cancel-btn')
  handleCancel(event?: PopupEvent): void {
    super.handleCancel(event);
  }

  submit(): void {
    const { chat, link } = this.options;
    if (this.needsApproval) askToJoin(chat);
    else joinByLinkCode(chat, link);
    // Runs as soon as the request is sent, without waiting for the server's answer.
    markAnswered();
  }

  cancel(): void {
    markAnswered();
    greetFirstSignIn();
  }

  private get needsApproval(): boolean {
    // Both must hold: on a server too old for requests the flag is ignored, and the wording and
    // the action both become those of a direct join.
    return Boolean(this.options.isAccessByRequest) && compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST);
  }
}

function markAnswered(): void {
  loginByLinkState.merge({ isJoinGroupByLinkCompleted: true, chatModel: undefined, linkUrl: undefined });
}
