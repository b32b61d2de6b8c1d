/*
 * Shows the ways into a room in a popup and copies either the link or the whole invitation. The
 * texts are worked out anew from `options.info` for each drawing and each copy, so replacing that
 * one object is enough to update everything. While the popup is open it follows updates of its
 * room from the socket channel, and it closes when no way in is left.
 */
import { takeFocus } from '../../components/focus';
import { BasePopupView } from '../../components/popup';
import { View } from '../../components/view';
import { endWithSession } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { Event } from '../../core/mvc';
import { type ChatRoom, roomChanges } from '../../records/chats';
import { copyText } from './copyText';
import template from './InvitationDialogView.hbs';
import { assignedNumber, type Invitation, invitationText, joinAddress } from './invitation';
import './access.css';

/**
 * With both ways in, or neither, the title is the general one; a single way in gets a title of its
 * own.
 */
function titleKeyOf(info: Invitation): string {
  const [hasLink, hasNumber] = [Boolean(joinAddress(info.link)), Boolean(assignedNumber(info))];
  if (hasLink === hasNumber) return 'invitation';
  return hasLink ? 'access-to-the-link' : 'calls-by-ext-number';
}

/** The ways into a room, ready to be copied. It closes with a copy that the clipboard took. */
@View({ className: 'popup-layout', escapeEvent: 'invitationDialog', enterSubmittedEvent: 'invitationDialog' })
export class InvitationDialogView extends BasePopupView<undefined, { info: Invitation }> {
  initialize(): void {
    super.initialize();
    // The link is for the signed-in user's eyes only.
    endWithSession(this);
    this.listenTo(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, this.followRoom);
  }

  render(): this {
    const { info } = this.options;
    this.$el.html(
      template({ titleKey: titleKeyOf(info), paragraphs: this.paragraphs, address: joinAddress(info.link) }),
    );
    return this;
  }

  @Event('click .js-copy-link')
  handleCopyExternalLink({ currentTarget }: JQuery.TriggeredEvent): void {
    // After a refused copy the dialog stays open, so that the user can try again.
    if (copyText(joinAddress(this.options.info.link) ?? '', currentTarget)) this.remove();
  }

  @Event('click .js-copy-invitation')
  handleCopyInvitation({ currentTarget }: JQuery.TriggeredEvent): void {
    if (copyText(this.paragraphs.join('\n'), currentTarget)) this.remove();
  }

  @Event('click .js-close')
  handleClose(): void {
    this.remove();
  }

  /** Another administrator may retire the link that it offers. */
  private followRoom(update: ChatRoom): void {
    const { info } = this.options;
    if (update._id !== (info._id ?? info.id)) return;
    const changed = { ...info, ...roomChanges({}, update) };
    // Most fields of a room do not appear in the invitation. Comparing the finished texts avoids a
    // redraw for those, which would disturb the focus for nothing.
    if (invitationText(changed) === invitationText(info)) return;
    Object.assign(this.options, { info: changed });
    if (!joinAddress(changed.link) && !assignedNumber(changed)) {
      this.remove();
      return;
    }
    // Has to be read before `render`, which replaces the content and with it the focused button.
    const hadFocus = this.el.contains(document.activeElement);
    this.render();
    if (hadFocus) takeFocus(this.el);
  }

  private get paragraphs(): string[] {
    // Blank lines separate the paragraphs: "Hello  Ann\n\nJoin" becomes ["Hello Ann", "Join"]. The
    // copy joins them with single line breaks, so the blank lines do not reach the clipboard.
    return invitationText(this.options.info).replace(/ +/g, ' ').trim().split('\n\n');
  }
}

export function showInvitation(info: Invitation): void {
  new InvitationDialogView({ info }).open();
}
