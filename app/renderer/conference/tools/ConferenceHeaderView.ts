import type { Conference, ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { BaseView, View } from '../../components/view';
import { chatKindIcon, warnsOfGuests } from '../../contacts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { TOOLTIP_DATA_ATTR } from '../../core/consts';
import { clockDuration } from '../../core/formats';
import { localizationManager } from '../../core/i18n';
import { Event, ListenToModel } from '../../core/mvc';
import { router } from '../../core/navigation';
import type { ChatModel } from '../../records/chats';
import { ActionToolsView } from './ActionToolsView';
import { ClickBursts } from './ClickBursts';
import { ControlToolsView } from './ControlToolsView';
import conferenceHeaderTemplate from './conferenceHeaderTemplate.hbs';
import { MainToolsView } from './MainToolsView';
import { MicrophoneHint } from './MicrophoneHint';
import './ConferenceHeaderView.css';

interface ConferenceHeaderOptions {
  state: ConferenceStateModel;
  /** Of the media session. */
  conference: Conference;
}

/** The head of a call's window: what call it is, for how long, and all its tools. It decides nothing about media. */
@View({ className: 'conference-window__header' })
export class ConferenceHeaderView extends BaseView<ConferenceModel, ConferenceHeaderOptions> {
  declare isRemoved?: boolean;
  /** Of a microphone that was off from the beginning the user is told. */
  declare private isNeedShowInfoMessage: boolean;
  declare private hint: MicrophoneHint;
  declare private clicks: ClickBursts;
  declare private chatModel?: ChatModel;
  declare private mainTools: MainToolsView;
  declare private actionTools: ActionToolsView;
  declare private controlTools: ControlToolsView;

  initialize(): void {
    const { state } = this.options;
    this.isNeedShowInfoMessage = state.getDeviceUse('microphone') === 'off';
    this.hint = new MicrophoneHint();
    this.clicks = new ClickBursts();
    this.listenTo(state, 'change:tempMicrophoneEnabled change:microphoneUse', this.showTempMicrophoneTooltip);
    this.listenTo(this.model.members, 'add remove change:name', this.showPeople);
    this.listenTo(eventBus, APP_EVENTS.CHAT_MODEL_UPDATED, this.handleChatModelUpdate);
    this.listenTo(eventBus, APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST, this.handleInfoPanelStateChange);
    this.listenTo(channel('chats-channel'), APP_EVENTS.CHAT_SELECT_REQUEST, this.handleInfoPanelStateChange);
    this.followChat();
  }

  render(): this {
    const { state, conference } = this.options;
    const duration = this.model.duration();
    this.removeSubviews();
    this.$el.html(
      conferenceHeaderTemplate({
        hasChat: this.model.hasChat,
        isPrivateCall: this.model.isPrivate(),
        participantsCount: conference.getParticipants().length + 1,
        duration: clockDuration(duration ?? 0),
      }),
    );
    const { model, hint, clicks } = this;
    const shared = { model, state, conference, hint, clicks };
    this.mainTools = new MainToolsView({ ...shared, el: this.$('.js-tools-main')[0] });
    this.actionTools = new ActionToolsView({ ...shared, el: this.$('.js-tools-actions')[0] });
    this.controlTools = new ControlToolsView({ ...shared, el: this.$('.js-tools-control')[0] });
    this.registerSubview('main', this.mainTools);
    this.registerSubview('actions', this.actionTools);
    this.registerSubview('control', this.controlTools);
    this.updateConferenceIcon();
    this.showPeople();
    this.drawTools();
    void this.renderTools();
    return this;
  }

  /** Asks again what may be used. Until the answer the tools stay as they are, so one can always hang up. */
  async renderTools(): Promise<void> {
    await this.mainTools.requestPermissions();
    if (!this.isRemoved) this.buildToolsRender();
  }

  @ListenToModel('change:userStatus')
  buildToolsRender(): void {
    this.drawTools();
    const microphone = this.microphoneTool;
    if (this.isNeedShowInfoMessage && this.options.state.getDeviceUse('microphone') === 'off' && microphone) {
      this.hint.showOff(microphone);
    }
  }

  /** With two people the call bears the name of the other one. */
  @ListenToModel('change:usersCount change:name')
  showPeople(): void {
    const { shownName, peopleCount, isBetweenTwo } = this.model;
    this.$('.conference-header__name').text(shownName).attr(TOOLTIP_DATA_ATTR, shownName);
    this.$('.js-conference-users-count').text(peopleCount);
    this.$('.conference-header__participants').prop('hidden', isBetweenTwo);
  }

  @Event('click .js-conference-to-owner-chat')
  goToChat(): void {
    this.hint.remove();
    const { roomID } = this.model;
    if (!roomID) return;
    if (router.showParams.currentPage !== 'chats') {
      appStateManager.updateCurrentChatID(roomID);
      router.navigate('#chats', { trigger: true, replace: true });
      return;
    }
    channel('chats-channel').trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
    // A change of page does that by itself. The chat would open behind the call.
    if (this.options.state.get('fullScreen')) channel('app-channel').trigger(APP_EVENTS.APP_COLLAPSE_CALL_VIEW);
  }

  remove(): this {
    this.isRemoved = true;
    this.clicks.cancel();
    this.hint.remove();
    return super.remove();
  }

  private get microphoneTool(): HTMLElement | undefined {
    return this.$('.conference-tools__item--microphone')[0];
  }

  private drawTools(): void {
    this.mainTools.render();
    this.actionTools.render();
    this.controlTools.render();
  }

  /** Not before the user is heard. */
  private showTempMicrophoneTooltip(): void {
    this.hint.remove();
    const { state } = this.options;
    const microphone = this.microphoneTool;
    const isHeard = state.get('tempMicrophoneEnabled') && state.getDeviceUse('microphone') === 'on';
    if (isHeard && microphone) this.hint.showTemporarilyOn(microphone);
  }

  /** A docked call stands in the chat's info panel. */
  private handleInfoPanelStateChange(): void {
    const panel = channel('app-channel').request(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
    if (panel?.get('closed') && this.options.state.get('modal')) this.controlTools.onSmallScreen();
    else this.controlTools.showPlacement();
  }

  private handleChatModelUpdate(): void {
    this.followChat();
    this.updateConferenceIcon();
    this.drawTools();
  }

  private followChat(): void {
    if (this.chatModel) this.stopListening(this.chatModel);
    this.chatModel = this.options.state.get('chatModel') ?? undefined;
    if (!this.chatModel) return;
    this.listenTo(this.chatModel, {
      'change:room.hasGuests': this.updateConferenceIcon,
      'change:room.hideUsersWithoutAudioVideo': () => this.controlTools.hideAsRoomDoes(),
    });
  }

  private updateConferenceIcon(): void {
    const { chatModel } = this;
    if (!chatModel) return;
    const hasGuests = warnsOfGuests(chatModel);
    this.$('.js-header-icon')
      .html(chatKindIcon(chatModel))
      .toggleClass('tooltip-melbo--warning', hasGuests)
      .attr(TOOLTIP_DATA_ATTR, hasGuests ? localizationManager.get('presence-of-guest-users') : '');
  }
}
