import $ from 'jquery';
import { throttle } from 'underscore';
import type {
  Conference,
  ConferenceMemberModel,
  ConferenceModel,
  ConferenceStateModel,
  ConferenceWindow,
  Participant,
} from '../../call-engine';
import { BaseView, View } from '../../components/view';
import { clockDuration } from '../../core/formats';
import { checkStatusAdmin, checkStatusSpeaker } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { Event } from '../../core/mvc';
import { MainVideo } from '../main-area/MainVideo';
import { ConferenceAudioView, followFrames } from '../participants';
import { CallFocus } from '../placement/CallFocus';
import { PushToTalk } from '../placement/PushToTalk';
import { ViewModes } from '../placement/ViewModes';
import { WindowPlacement } from '../placement/WindowPlacement';
import { RunningCall } from '../session/RunningCall';
import type { CallWindow } from './CallWindow';
import conferenceInfoPanelWrapperTemplate from './conferenceInfoPanelWrapperTemplate.hbs';
import conferenceWindowTemplate from './conferenceWindowTemplate.hbs';
import { listenForCall } from './listenForCall';
import { WindowScreens } from './WindowScreens';
import './ConferenceView.css';

const RESIZE_MS = 400;
const NARROW_WINDOW_PX = 1000;

interface StartOptions {
  model: ConferenceModel;
  /** The call had a call request that the user answered, or that the others accepted. */
  isCallAnswer: boolean;
}

/** The window of the running call. One serves all calls of the page, one after another. */
@View({ className: 'conference-modal' })
export class ConferenceView
  extends BaseView<ConferenceModel, { conferenceState: ConferenceStateModel }>
  implements CallWindow, ConferenceWindow
{
  declare state: ConferenceStateModel;
  declare isRendered: boolean;
  declare screens: WindowScreens;
  declare private call?: RunningCall;
  declare private audio?: ConferenceAudioView;
  declare private mainVideo: MainVideo;
  declare private focus: CallFocus;
  declare private placement: WindowPlacement;
  declare private modes: ViewModes;
  declare private pushToTalk: PushToTalk;
  declare private onResize: (() => void) & { cancel(): void };

  initialize(): void {
    this.state = this.options.conferenceState;
    this.isRendered = false;
    this.screens = new WindowScreens(this);
    this.mainVideo = new MainVideo(this);
    this.focus = new CallFocus(this.el);
    this.placement = new WindowPlacement(this, this.focus);
    this.modes = new ViewModes(this);
    this.pushToTalk = new PushToTalk(this.state, () => this.isMicrophoneUsagesDisabled());
    this.onResize = throttle(() => this.onResizeWindow(), RESIZE_MS);
    this.toggleModal = this.checkBanDecorator(this.toggleModal);
    this.onFullScreen = this.checkBanDecorator(this.onFullScreen);
    this.addUsers = this.checkBanDecorator(this.addUsers);
    this.$el.attr({ 'data-theme': 'dark', role: 'region', tabindex: -1 });
    followFrames(this.el, (video) => this.call?.remoteControl.handleFrames(video));
  }

  /** Resolves when the user is in the call. Rejects with an "AbortError" when the window is removed before that. */
  async initConference({ model, isCallAnswer }: StartOptions): Promise<void> {
    this.endCall();
    this.model = model;
    const call = new RunningCall(this, model, isCallAnswer);
    this.call = call;
    try {
      await call.start();
    } catch (error) {
      // A removed window may serve the next call by now.
      if (this.call === call) this.remove();
      throw error;
    }
    // The window is moved and drawn anew during the call. The sound must stay where it is.
    this.audio = new ConferenceAudioView({ conference: model, members: model.members, state: this.state });
    document.body.append(this.audio.render().el);
    this.initListening();
  }

  render(): this {
    if (!this.call) return this;
    const isShown = this.isRendered;
    this.isRendered = true;
    this.renderContents();
    if (isShown) {
      this.placement.placeAgain();
    } else {
      this.placement.placeAtStart();
      this.focus.take();
    }
    return this;
  }

  remove(options?: unknown): this {
    this.endCall();
    return super.remove(options);
  }

  closeConference(): void {
    this.state.close();
  }

  initListening(): void {
    const { call, placement, modes, pushToTalk } = this;
    if (!call) return;
    listenForCall({ view: this, call, placement, modes, pushToTalk });
    pushToTalk.startKeyDownListening();
    window.addEventListener('resize', this.onResize);
  }

  stopListening(...which: unknown[]): this {
    if (which.length === 0) {
      this.pushToTalk.stopKeyDownListening();
      window.removeEventListener('resize', this.onResize);
      this.onResize.cancel();
    }
    return super.stopListening(...(which as []));
  }

  get conference(): Conference | undefined {
    return this.call?.session.conference;
  }

  get selectedMember(): ConferenceMemberModel | undefined {
    return this.mainVideo.selectedMember;
  }

  renderVideoStream(): void {
    this.mainVideo.renderVideoStream();
  }

  handleMediaChanged(participant?: Participant): void {
    this.mainVideo.handleMediaChanged(participant);
  }

  giveWay(participant: Participant): void {
    this.mainVideo.giveWay(participant);
  }

  isModalModeAvailable(): boolean {
    return this.placement.isModalModeAvailable();
  }

  onSmallScreen(): void {
    if (this.isRendered) this.placement.onSmallScreen();
  }

  onFullScreen(): void {
    this.placement.onFullScreen();
  }

  toggleModal(hook?: string): void {
    this.placement.toggleModal(hook);
  }

  addUsers(): void {
    this.screens.addUsers();
  }

  toggleNewGroup(isOpen: boolean): void {
    this.state.set({ openNewGroup: isOpen });
    if (isOpen) this.onSmallScreen();
  }

  toggleMosaicVideo(isMosaic?: boolean): void {
    this.modes.toggleMosaicVideo(isMosaic);
  }

  handleEscapeKeyPressed(): void {
    this.modes.handleEscapeKeyPressed();
  }

  stopToggleAnimation(): void {
    this.modes.stopToggleAnimation();
  }

  disableTemporaryMicrophone(): ReturnType<PushToTalk['disableTemporaryMicrophone']> {
    return this.pushToTalk.disableTemporaryMicrophone();
  }

  handleConferenceDuration(durationMs: number): void {
    this.$('.js-conference-duration').text(clockDuration(durationMs));
  }

  showName(): void {
    this.$el.attr('aria-label', `${localizationManager.get('call-is-on')}: ${this.model.shownName}`);
  }

  /** A call of two has no names at its pictures. */
  handlePeopleChange(): void {
    if (!this.model.isPrivate()) return;
    this.showName();
    this.renderVideoStream();
  }

  updateParticipantsNumber(): void {
    const others = this.conference?.getParticipants().length ?? 0;
    this.$('.js-conference-participants-count').text(others + 1);
  }

  handleConferenceMove(): void {
    const { model, screens } = this;
    if (model.isPrivate()) return;
    // The length of the call is told by its room.
    this.stopListening();
    this.initListening();
    // It would make a second group, which the call can't move to.
    this.removeSubview('addUsersView');
    this.placement.goToCalls();
    screens.renderHeader();
    this.showName();
    // The tool that had it is gone.
    this.focus.keep();
    this.updateParticipantsNumber();
    // From now on with the name of whoever it shows.
    this.renderVideoStream();
    this.$('.conference-window').addClass('conference-window--call-group');
    if (this.$('.info-panel-wrapper').length === 0) {
      this.$el.append(conferenceInfoPanelWrapperTemplate(this.prepareData()));
    }
    screens.renderInfoPanel();
  }

  handleToggleVideoBorder(): void {
    this.call?.remoteControl.handleToggleVideoBorder();
  }

  get isSteering(): boolean {
    return Boolean(this.call?.remoteControl.isSteering);
  }

  handleCover(isCovered: boolean): void {
    this.call?.remoteControl.handleCover(isCovered);
  }

  toggleVideoBorder(isHighlighted: boolean): void {
    this.$('.video-container').toggleClass('video-container--highlight', isHighlighted);
  }

  reviveAfterEmptying(): void {
    if (this.isRendered && !$.hasData(this.el)) this.renderContents();
  }

  @Event('click .js-info-panel-switch')
  toggleInfoPanel(event?: JQuery.TriggeredEvent, isClosing = false): void {
    event?.preventDefault();
    const isOpening = !isClosing && !this.state.get('open');
    this.state.set({ open: isOpening });
    this.model.onInfoPanelStateChanged(isOpening);
    this.$('.js-info-panel-switch').attr('aria-expanded', String(isOpening));
    this.$('.info-panel-wrapper')
      .removeClass('info-panel-wrapper--toggle')
      .toggleClass('info-panel-wrapper--show', isOpening)
      .toggleClass('info-panel-wrapper--hide', !isOpening);
    if (isOpening) this.screens.renderInfoPanel();
    else this.screens.removeInfoPanel();
  }

  @Event('click')
  toggleConferenceTools(event?: JQuery.TriggeredEvent): void {
    this.modes.toggleConferenceTools(event);
  }

  @Event('dblclick')
  handleToggleFullVideo(event: JQuery.TriggeredEvent): void {
    this.modes.handleToggleFullVideo(event);
  }

  @Event('mousemove')
  handleMouseActivity(): void {
    this.modes.handleMouseActivity();
  }

  @Event('click .conference-window__current-participant .js-drop-down-menu')
  @Event('contextmenu .conference-window__current-participant')
  dropMenuOpen(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const member = this.selectedMember;
    if (!this.state.get('isFullVideo') || !member || (event.type === 'contextmenu' && this.isSteering)) return;
    this.screens.renderContextMenu(event, member);
    if (!this.state.get('isToolsVisible')) this.modes.toggleConferenceTools();
  }

  private prepareData(): object {
    const { model, state } = this;
    const { isMosaicVideo, isFullVideo, open } = state.attributes;
    model.onInfoPanelStateChanged(Boolean(open));
    const isNotPrivate = model.isConferenceCall() || !model.isPrivate();
    return { isNotPrivate, isMosaicVideo, isFullVideo, isOpenInfoPanel: open };
  }

  private renderContents(): void {
    const { screens, state, call } = this;
    this.mainVideo.setMediaStream(null);
    screens.removeInner();
    const data = this.prepareData();
    this.$el.html(conferenceWindowTemplate(data) + conferenceInfoPanelWrapperTemplate(data));
    this.delegateEvents();
    this.showName();
    screens.renderHeader();
    const showPicture = () => this.call === call && this.renderVideoStream();
    injector.get('device.provider').requestPermissions().then(showPicture, showPicture);
    if (state.get('open')) screens.renderInfoPanel();
    screens.renderConferenceParticipants(Boolean(state.get('chatModel')?.get('room')?.hideUsersWithoutAudioVideo));
    call?.documents.showSharedDocument();
  }

  private isMicrophoneUsagesDisabled(): boolean {
    const status = this.model.get('userStatus');
    return this.model.isConferenceCall() && !checkStatusSpeaker(status) && !checkStatusAdmin(status);
  }

  private onResizeWindow(): void {
    if (window.innerWidth <= NARROW_WINDOW_PX && this.state.get('open')) this.toggleInfoPanel(undefined, true);
  }

  private checkBanDecorator<Args extends unknown[]>(operation: (...args: Args) => void): (...args: Args) => void {
    return (...args) => {
      if (!this.state.get('openNewGroup')) operation.apply(this, args);
    };
  }

  private endCall(): void {
    this.isRendered = false;
    this.modes.end();
    this.placement.end();
    this.screens.end();
    this.mainVideo.setMediaStream(null);
    this.audio?.remove();
    this.audio = undefined;
    const { call } = this;
    this.call = undefined;
    call?.end();
  }
}
