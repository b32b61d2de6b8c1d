/*
 * Fills the lower part of a row from the chat's data and the state of its conference. `render`
 * refreshes the preview and the marks in place, and hands over to `showConference` only if a call
 * is running or its control still shows. The call control is made at the first running call and
 * kept, and the duration is updated by its own event without a render.
 */
import { CallControlWidgetView } from '../../calls';
import { BaseView, copiesOf, fill } from '../../components/view';
import { channel } from '../../core/bus';
import { type ActiveConferenceStatus, activeConferenceStatus } from '../../records/calls';
import { type ChatModel, type ChatRow, conferenceOf } from '../../records/chats';
import template from './ChatListItemBodyView.hbs';
import { callDuration } from './callDuration';
import { rowPreview } from './rowPreview';
import { rowStatus, unreadCountOf } from './rowStatus';

const copyParts = copiesOf(template);

/** The lower part of a row: the preview, the marks and counters, and the control of a running call. */
export class ChatListItemBodyView extends BaseView<ChatModel> {
  declare private callControl?: CallControlWidgetView;

  render(row: ChatRow = this.model.toJSON()): this {
    // The template is copied in only once. Later renders fill the same nodes, which keeps the
    // holder that the call control is bound to.
    if (!this.el.hasChildNodes()) this.el.replaceChildren(copyParts());
    const flags = activeConferenceStatus(this.model.roomID);
    fill(this.el.querySelector('.js-last-message'), rowPreview(this.model, row, Boolean(flags)));
    fill(this.el.querySelector('.js-message-notification'), rowStatus(this.model, row, Boolean(flags)));
    // The second condition gives one last pass after a call has ended: the holder is still visible
    // then, and that pass hides it. From then on, renders without a call skip this step.
    if (flags || !this.el.querySelector<HTMLElement>('.js-message-call')?.hidden) this.showConference(row, flags);
    return this;
  }

  /** The element is the row's, and goes with it. */
  protected _removeElement(): void {}

  private showConference(row: ChatRow, activeConference: ActiveConferenceStatus | undefined): void {
    const { model } = this;
    const conference = conferenceOf(model.roomID);
    const $holder = this.$('.js-message-call')
      .prop('hidden', !activeConference)
      .toggleClass('contact-details__call-control--unread-active', Boolean(activeConference && unreadCountOf(row)))
      .toggleClass('contact-details__call-control--muted', row.muted);

    // Runs at each pass, so the old subscription is dropped first; otherwise the duration
    // listeners would pile up. With no conference left, none is added again.
    this.stopListening(channel('conference-channel'));
    if (conference) {
      this.listenTo(channel('conference-channel'), `${model.roomID}:conference:duration`, this.showDuration);
      this.showDuration();
    }

    if (this.callControl) {
      // Also reached with `activeConference` undefined, which is how an existing control learns
      // that the call is over.
      this.callControl.handleConferenceChange(conference, activeConference);
    } else if (activeConference) {
      this.callControl = new CallControlWidgetView({
        el: $holder[0] as HTMLElement,
        model,
        conference,
        activeConference,
      });
      this.setSubview('call', this.callControl);
      this.callControl.render();
    }
  }

  private showDuration(): void {
    this.$('.js-conference-duration').text(callDuration(conferenceOf(this.model.roomID)));
  }
}
