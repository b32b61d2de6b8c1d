import type Backbone from 'backbone';
import { BaseView } from '../../components/view';
import type { ActiveConferenceStatus } from '../../records/calls';
import type { AnyChat } from '../../records/chats';
import { ConferenceFinishView } from '../finish';
import template from './callControlWidgetTemplate.hbs';
import './CallControlWidgetView.css';

const ICON_SIZE = 28;

interface CallOfChat {
  conference?: Backbone.Model;
  activeConference?: ActiveConferenceStatus;
}

/** Joins or ends the call of a row's chat. The row's element is given, and a click on "join" is the row's to handle. */
export class CallControlWidgetView extends BaseView<AnyChat, CallOfChat> {
  render(): this {
    this.$el.html(template());
    // Ending a call does not open its chat. Not by delegation: the click has taken its button away by then.
    this.$('.js-finish-call')[0]?.addEventListener('click', (event) => event.stopPropagation());
    this.showCallControlBtn();
    return this;
  }

  handleConferenceChange(conference?: Backbone.Model, activeConference?: ActiveConferenceStatus): void {
    const { options } = this;
    const { isTalking, canJoin } = options.activeConference ?? {};
    const isSame =
      conference === options.conference &&
      activeConference?.isTalking === isTalking &&
      activeConference?.canJoin === canJoin;
    Object.assign(options, { conference, activeConference });
    if (!isSame) this.showCallControlBtn();
  }

  private showCallControlBtn(): void {
    const { isTalking = false, canJoin = false } = this.options.activeConference ?? {};
    this.removeSubview('finish');
    if (isTalking) this.renderFinishCallBtn();
    this.$('.js-finish-call').prop('hidden', !isTalking);
    this.$('.js-start-audio-call').prop('hidden', !canJoin);
  }

  private renderFinishCallBtn(): void {
    const { conference } = this.options;
    if (!conference) return;
    const finish = new ConferenceFinishView({ conference, roomID: this.model.roomID, size: ICON_SIZE });
    this.setSubview('finish', finish);
    this.$('.js-finish-call').append(finish.render().el);
  }
}
