import { BaseView, View } from '../../components/view';
import { untilEvent } from '../../core/alerts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHAT_TYPES, CONFERENCE_TYPES, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { type DictionaryKey, localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { type CallManagerFace, type CallWish, startOutgoingCall } from '../../records/calls';
import { type AnyChat, conferenceOf, targetChoice, untilChatGoes } from '../../records/chats';
import { ConferenceFinishView } from '../finish';
import { openMemberPicker, type PickerTexts } from '../member-picker/openMemberPicker';
import template from './ChatHeadingCallButtonView.hbs';
import { CALL_CONTROLS, type CallControl, callControlOf } from './callControlOf';

interface CallButtonOptions {
  callManager: CallManagerFace;
  /** The member picker's; those of the chat's heading, unless given. */
  pickerTexts?: PickerTexts;
}

const DISABLED = 'heading-tools__link--disabled';

/** Starts, joins or ends the chat's call. The control is worked out anew from the records at each of their changes. */
@View({ tagName: 'li', className: 'heading-tools__item js-item-call' })
export class ChatHeadingCallButtonView extends BaseView<AnyChat, CallButtonOptions> {
  declare private shown?: CallControl;
  /** From a click until its call has come to something. */
  declare private isStarting?: boolean;
  declare private isRemoved?: boolean;

  initialize(): void {
    const conferences = this.options.callManager.conferenceCollection;
    this.listenTo(this.model, 'change:room change:isReadOnly change:conference', this.render);
    this.listenTo(conferences, 'add change:active', this.render);
    this.listenTo(conferences, 'remove', this.handleConferenceEnd);
    this.listenTo(channel('call-radio'), 'change', this.handleConferenceEnd);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT, this.handleConferenceEnd);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_EXIT_MINE, this.handleConferenceEnd);
  }

  render(): this {
    const control = callControlOf(this.model);
    if (control !== this.shown) {
      this.shown = control;
      this.removeSubview('finish');
      this.$el.html(control ? template({ control, ...CALL_CONTROLS[control] }) : '');
      if (control === 'finish') this.showFinishControl();
      this.restBesideChoice(control !== 'finish');
    }
    this.markStartControl();
    return this;
  }

  @Event(`click .js-btn-audiocall:not(.${DISABLED})`)
  handleAudioCall(): void {
    const isSelective =
      compareAvailabilityFeatures(MIN_SERVER_VERSION.SELECTIVE_CALL) &&
      this.model.get('chatType') === CHAT_TYPES.ROOM &&
      this.model.getSupportedCallTypes() === CONFERENCE_TYPES.REGULAR;
    if (isSelective) this.askWhomToRing();
    else this.start();
  }

  @Event(`click .js-btn-conference-audiocall:not(.${DISABLED})`)
  handleConferenceCall(): void {
    this.start({ callType: CONFERENCE_TYPES.CONFERENCE });
  }

  @Event('click .js-start-audio-call')
  handleStartAudioCall(): void {
    startOutgoingCall(this.model);
  }

  remove(): this {
    this.isRemoved = true;
    return super.remove();
  }

  private start(wish?: CallWish): void {
    this.isStarting = startOutgoingCall(this.model, wish);
    this.markStartControl();
  }

  private async askWhomToRing(): Promise<void> {
    const text = (key: DictionaryKey) => localizationManager.get(key);
    const texts = { title: text('select-call-members'), cancel: text('cancel'), call: text('call-up') };
    const { pickerTexts = texts } = this.options;
    const until = [untilEvent(this, 'remove'), untilChatGoes(this.model.roomID)];
    const lists = await openMemberPicker(this.model, pickerTexts, until);
    if (lists) this.start(lists);
  }

  private showFinishControl(): void {
    const { roomID } = this.model;
    const conference = conferenceOf(roomID);
    if (!conference) return;
    const view = new ConferenceFinishView({ roomID, conference });
    this.registerSubview('finish', view);
    view.render();
    this.$('.js-finish-call').append(view.el);
  }

  private handleConferenceEnd(): void {
    this.isStarting = false;
    // The call manager may hear of the end after us.
    queueMicrotask(() => this.isRemoved || this.render());
  }

  /** Also while the user picks a chat to forward to, a call can be left. It may begin or end in the midst of that. */
  private restBesideChoice(mayRest: boolean): void {
    const isResting = mayRest && targetChoice.isOn;
    this.$el.toggleClass('handle-blur', mayRest).toggleClass('handle-blur--active', isResting).prop('inert', isResting);
  }

  private markStartControl(): void {
    const { isCalling } = this.options.callManager;
    const activeRoomID = this.options.callManager.getActiveCallRoomId();
    const isAlone = (this.model.getUsersCount() ?? 2) <= 1;
    const isDisabled = Boolean(
      this.isStarting || isCalling || isAlone || (activeRoomID && activeRoomID !== this.model.roomID),
    );
    this.$('.js-btn-audiocall, .js-btn-conference-audiocall')
      .toggleClass(DISABLED, isDisabled)
      .attr('aria-disabled', String(isDisabled));
  }
}
