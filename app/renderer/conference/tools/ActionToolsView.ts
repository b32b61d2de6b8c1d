import $ from 'jquery';
import { RemoteControlState } from '../../../shared/channels/remoteControlNames';
import { keepToolFocus } from '../../calls';
import { holdKeysFor } from '../../components/focus';
import { View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { conferenceRecordingStatus, MIN_SERVER_VERSION, NETWORK_QUALITY, USER_TYPES } from '../../core/consts';
import { checkStatusAdmin, compareAvailabilityFeatures } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { Event } from '../../core/mvc';
import { openStatistics } from '../participant-menu';
import conferenceToolsActionsTemplate from './conferenceToolsActionsTemplate.hbs';
import { followHands } from './followHands';
import { QualityMeter } from './QualityMeter';
import { ToolsView } from './ToolsView';
import type { ToolFacts } from './toolTexts';

const MOST_SHOWN_HANDS = 99;
const QUALITY_MARKS: Partial<Record<number, string>> = {
  [NETWORK_QUALITY.GOOD]: 'good',
  [NETWORK_QUALITY.AVERAGE]: 'average',
};

/** Connection quality, hands, recording, remote control, adding people and the media settings. */
@View()
export class ActionToolsView extends ToolsView {
  declare private meter: QualityMeter;
  declare private isRemoved?: boolean;

  initialize(): void {
    const { state } = this;
    this.meter = new QualityMeter(this.options.conference, state, () => this.showQuality());
    this.listenTo(state, 'change:isConnecting', () => this.meter.analyzeNetworkQuality());
    followHands(this, state);
    this.listenTo(this.model, 'change:isTempSpeaker', this.render);
    this.listenTo(state, 'change:isRecording', this.showRecording);
    this.listenTo(state, 'change:isHandRaised', this.showHand);
    this.listenTo(state, 'change:raisedHands', this.toggleRaisedHandCount);
    this.listenTo(state, 'change:remoteControl', this.showRemoteControl);
  }

  render(): this {
    const data = {
      isCurrentUserAttendees: this.model.isCurrentUserAttendees(),
      isHandRaisingAvailable:
        compareAvailabilityFeatures(MIN_SERVER_VERSION.SHOW_HAND_RAISED_USER_TO_ALL) && !this.model.isPrivate(),
      recordingHook: this.canRecord ? 'js-tools-rec' : 'conference-tools__link--indicator',
      canAddUsers: this.canAddUsers,
      qualityTooltipValue: this.textOf('quality'),
      handRaisingTooltipValue: this.textOf('handRaising'),
      recordingTooltipValue: this.textOf('recording'),
      remoteControlTooltipValue: this.textOf('remoteControl'),
      addUserTooltipValue: localizationManager.get('new-group-modal-add-members'),
      settingsTooltipValue: localizationManager.get('conference-tools-tooltip-media-settings'),
    };
    keepToolFocus(this.el, () => this.$el.html(conferenceToolsActionsTemplate(data)));
    this.showQuality();
    this.showRecording();
    this.showHand();
    this.showRemoteControl();
    this.toggleRaisedHandCount();
    this.meter.start();
    return this;
  }

  @Event('click .js-tools-rec')
  toggleRecording(): void {
    const { start, stop } = conferenceRecordingStatus;
    this.options.clicks.run('toggleRecording', () =>
      this.emit('conference_record', {
        confId: this.state.get('confId'),
        status: this.state.get('isRecording') ? stop : start,
      }),
    );
  }

  @Event('click .js-raise-hand')
  toggleHand(): void {
    this.options.clicks.run('toggleHand', () => {
      const conferenceId = this.state.get('confId');
      if (!this.state.get('isHandRaised')) this.emit('conference_raise_hand', { conferenceId });
      else this.emit('conference_lower_hand', { conferenceId, toUserId: loginUserManager.getUserId() });
    });
  }

  @Event('click .js-connection-quality')
  showConnectionQuality(): void {
    const me = this.model.members.findWhere({ me: true });
    if (me) openStatistics(me, this.model, loginUserManager.getUser()?.get('name'));
  }

  @Event('click .js-remote-control-stop')
  stopRemoteControl(): void {
    eventBus.trigger(APP_EVENTS.CONFERENCE_REMOTE_CONTROL_STOP);
  }

  @Event('click .js-tools-add-users')
  addUsers(): void {
    this.options.hint.remove();
    eventBus.trigger(APP_EVENTS.CALL_TOOLS_ADD_USERS);
  }

  @Event('click .js-tools-media-settings')
  async openMediaSettings(): Promise<void> {
    this.options.hint.remove();
    const SettingsView = await holdKeysFor(injector.get('call.screens').loadSettingsView());
    if (this.isRemoved) return;
    this.removeSubview('settings-main-view');
    const settings = new SettingsView({ isSingleSetting: true, active: 'media' });
    this.registerSubview('settings-main-view', settings);
    settings.render();
    $('#main-modal').append(settings.el);
  }

  remove(): this {
    this.isRemoved = true;
    this.meter.stop();
    return super.remove();
  }

  protected facts(): ToolFacts {
    return { ...super.facts(), networkQuality: this.meter.networkQuality, canRecord: this.canRecord };
  }

  /** In a moderated call only its administrators record; to the others the tool tells that they do. */
  private get canRecord(): boolean {
    return !this.model.isConferenceCall() || checkStatusAdmin(this.model.get('userStatus'));
  }

  private get canAddUsers(): boolean {
    const isInner = (type: unknown) => type === USER_TYPES.DEFAULT;
    if (!isInner(loginUserManager.getUserType())) return false;
    if (this.model.isPrivate()) return isInner(this.partner?.type);
    return checkStatusAdmin(this.model.get('userStatus'));
  }

  /** Of a private call. Its chat may be as new as the call itself, and know nobody yet. */
  private get partner() {
    const { initiator, user } = this.model.get('info') ?? {};
    const isOther = (party?: { _id?: string }) => party !== undefined && party._id !== loginUserManager.getUserId();
    return this.state.get('chatModel')?.get('user') ?? [initiator, user].find(isOther);
  }

  private emit(name: string, payload: object): void {
    injector.get('socket.io.manager').emit(name, payload);
  }

  private showQuality(): void {
    const level = QUALITY_MARKS[this.meter.networkQuality] ?? 'bad';
    const icon = this.onChangeState('quality')?.querySelector('.conference-tools__icon');
    icon?.setAttribute('class', `conference-tools__icon svg-icon__quality svg-icon__quality--${level}`);
  }

  private showRecording(): void {
    const isRecording = Boolean(this.state.get('isRecording'));
    const tool = this.onChangeState('recording', 'rec');
    if (!tool) return;
    tool.hidden = !this.canRecord && !isRecording;
    tool.querySelector('.conference-tools__icon')?.classList.toggle('svg-icon__recording--red', isRecording);
  }

  private showHand(): void {
    const link = this.onChangeState('handRaising', 'hand')?.querySelector('.js-raise-hand');
    link?.classList.toggle('conference-tools__link--hand-active', Boolean(this.state.get('isHandRaised')));
  }

  private toggleRaisedHandCount(): void {
    const count = this.state.get('raisedHands') ?? 0;
    const text = count > MOST_SHOWN_HANDS ? `${MOST_SHOWN_HANDS}+` : String(count);
    this.$('.js-raise-hand-count').text(count > 0 ? text : '');
  }

  private showRemoteControl(): void {
    const tool = this.find('remote-control');
    if (tool) tool.hidden = this.state.get('remoteControl')?.status !== RemoteControlState.MASTER;
  }
}
