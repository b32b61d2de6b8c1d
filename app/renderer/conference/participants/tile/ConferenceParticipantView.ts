/*
 * Draws one member's tile and keeps it in step with the member's model and the conference state.
 * Most changes lead to renderVideoStream, which works out what the member sends, attaches those
 * streams, chooses the pictures and then updates the switch button and the signs of waiting.
 * Clicks do not touch the videos directly: they change the model or the state, and the events of
 * that change bring the tile up to date. The videos exist only after render, and after remove a
 * flag stops late events and callbacks.
 */
import type { ConferenceMemberModel, ConferenceModel, ConferenceStateModel } from '../../../call-engine';
import { CONTEXT_MENU_POSITION } from '../../../components/context-menu';
import { takeFocus } from '../../../components/focus';
import { BaseView, View } from '../../../components/view';
import { Event, ListenToModel } from '../../../core/mvc';
import { ConferenceParticipantMenuView } from '../../participant-menu';
import { ScreenSharingFakeBoardView } from '../../sharing';
import { followFrames } from '../frames';
import { forgetWish, showInTile, wishedInTile } from '../pictures';
import { selectMember } from '../selection';
import { copyTile } from './copyTile';
import { limitVideo } from './limitVideo';
import { participantAvatarAddress, replaceLostAvatars } from './participantAvatar';
import { TileVideos } from './TileVideos';
import { markOf } from './tileMarks';
import { tilePictures } from './tilePictures';
import './participantTile.css';

interface TileOptions {
  conference: ConferenceModel;
  state: ConferenceStateModel;
}

/**
 * Clicks and double clicks inside these elements neither select the member nor toggle the full
 * video.
 */
const CONTROLS = '.conference-participant__control';
const NOTHING_SENT = { sendsVideo: false, sendsScreen: false };

/** A member of the page that the grid shows. It receives the member's pictures for exactly as long as it lives. */
@View({ tagName: 'li', className: 'conference-participant' })
export class ConferenceParticipantView extends BaseView<ConferenceMemberModel, TileOptions> {
  /**
   * Made by render, so it is still undefined if the tile is removed before that.
   */
  declare private videos: TileVideos;
  declare private isRemoved?: boolean;

  initialize(): void {
    const { state } = this.options;
    this.$el.attr({ id: `participant-${this.model.id}`, tabindex: 0 });
    replaceLostAvatars(this.el);
    followFrames(this.el, () => this.showArrival());
    this.listenTo(state, 'change:fullScreen change:stageDocument', this.renderVideoStream);
    this.listenTo(state, 'change:isMosaicVideo', this.handleMosaicVideoChange);
    this.listenTo(state, 'change:maxVideoBitrate', this.changeMaxVideoBitrate);
  }

  get isSecondaryVideoShow(): boolean {
    return this.videos.isScreenShown;
  }

  render(): this {
    this.el.replaceChildren(copyTile());
    // Also sets the avatar, through handleAvatarChange, so render need not do it separately.
    this.handleNameChange();
    const place = this.el.querySelector('.js-content-container') as HTMLElement;
    // Must come before renderVideoStream, which attaches the streams to it.
    this.videos = new TileVideos(place, String(this.model.id), this.model.isMe());
    this.renderVideoStream();
    this.toggleVideoSwitchBtn();
    this.showParticipantMicro();
    this.toggleHandRaised();
    if (this.model.isMe()) this.renderSharingNotice();
    this.model.set({ isRendered: true });
    return this;
  }

  @ListenToModel('update:video:stream')
  renderVideoStream(): void {
    // The event by which the grid has removed this tile still reaches it, when its videos serve other people already.
    if (this.isRemoved) return;
    const participant = this.model.get('participant');
    this.$el.toggleClass('conference-participant--selected', Boolean(this.model.get('selected')));
    this.changeMaxVideoBitrate();

    // Outside the full page the window has no room for tiles, and a picture that nobody sees is not asked for.
    const sending = this.options.state.get('fullScreen') ? this.sending : NOTHING_SENT;
    // A picture that is not sent, or not wanted outside the full page, is passed as null even if
    // the participant has a stream for it.
    this.videos.attach(
      sending.sendsVideo ? participant?.getMediaStream() : null,
      sending.sendsScreen ? participant?.getSecondaryMediaStream() : null,
    );
    const pictures = tilePictures(sending, this.isInMainArea);
    // forgetWish sets the state to false, which fires the change that followWish listens to; that
    // finds no wish and returns, so the two do not call each other in a circle.
    if (this.videos.show(pictures, sending.sendsVideo && sending.sendsScreen)) forgetWish(this.model);
    // This and showArrival read what the videos show now, so they have to follow show.
    this.toggleSwitchMediaIcon();
    this.showArrival();
  }

  @Event('click')
  handleParticipantSelect(event?: JQuery.TriggeredEvent): void {
    // There is no event when handleSecondaryMediaChange calls this for a new screen.
    if (event?.target.closest(CONTROLS)) return;
    // A click or Enter pins the member. A call without an event selects without pinning, and
    // leaves the pin of a member who is selected already as it is.
    selectMember(this.options.conference.members, this.model, Boolean(event));
  }

  @Event('keydown')
  handleKey(event: JQuery.KeyDownEvent): void {
    // Enter on a button inside the tile bubbles up to here too, but belongs to that button.
    if (event.key === 'Enter' && event.target === this.el) this.handleParticipantSelect(event);
  }

  @Event('dblclick')
  toggleFullVideo(event: JQuery.TriggeredEvent): void {
    if (event.target.closest(CONTROLS)) return;
    const { state } = this.options;
    const isFullVideo = !state.get('isFullVideo');
    // Only entering the full video closes the menu; leaving it does not.
    if (isFullVideo) this.removeSubview('menu');
    state.set({ isFullVideo });
  }

  @Event('click .js-drop-down-menu')
  @Event('contextmenu')
  renderContextMenu(event: JQuery.TriggeredEvent): void {
    // Keeps the browser's own context menu from opening.
    event.preventDefault();
    // The former menu goes first, so the tile has at most one.
    this.removeSubview('menu');
    const { conference, state: conferenceState } = this.options;
    const menu = new ConferenceParticipantMenuView({
      model: this.model,
      conference,
      conferenceState,
      event,
      $targetEl: this.$el,
      position: CONTEXT_MENU_POSITION.BOTTOM,
    });
    this.registerSubview('menu', menu.render());
  }

  /** Brings the other picture into the tile, and the first into the main area if this member is shown there. */
  @Event('click .js-switch-media')
  toggleVideoStream(): void {
    // With the screen in the tile this asks for the camera: showInTile stores the wish in the
    // model, the change event calls followWish, and that swaps the videos. If the member is
    // selected, the main area is told as well.
    showInTile(this.model, this.isSecondaryVideoShow ? 'camera' : 'screen');
  }

  /** The menu may have asked for it. */
  @ListenToModel('change:isForceSwitchVideo')
  followWish(): void {
    const wished = wishedInTile(this.model);
    if (!wished) return;
    this.videos.swapTo(wished === 'screen');
    this.toggleSwitchMediaIcon();
    this.showArrival();
  }

  @ListenToModel('change:selected')
  handleSelectedChange(): void {
    if (this.model.get('selected')) this.removeSubview('menu');
    this.renderVideoStream();
  }

  handleMosaicVideoChange(): void {
    this.removeSubview('menu');
    this.renderVideoStream();
  }

  @ListenToModel('change:userStatus')
  handleUserStatusChange(): void {
    // In a private conference the menu stays open when the status changes.
    if (!this.options.conference.isPrivate()) this.removeSubview('menu');
  }

  @ListenToModel('change:media:primary')
  handleMediaChange(): void {
    this.toggleVideoSwitchBtn();
    this.showParticipantMicro();
    this.renderVideoStream();
  }

  /** Whoever begins to share a screen comes into the main area. */
  @ListenToModel('change:media:secondary')
  handleSecondaryMediaChange(): void {
    this.toggleVideoSwitchBtn();
    // Selecting may already redraw the tile through change:selected, but a member who was selected
    // before fires no such change, hence the call below.
    if (this.sending.sendsScreen) this.handleParticipantSelect();
    this.renderVideoStream();
  }

  @ListenToModel('change:avatar')
  handleAvatarChange(): void {
    const address = participantAvatarAddress(this.model);
    for (const picture of this.el.querySelectorAll<HTMLImageElement>('.conference-participant__img')) {
      picture.src = address;
    }
  }

  @ListenToModel('change:name')
  handleNameChange(): void {
    (this.el.querySelector('.conference-name') as HTMLElement).textContent = this.model.shownName;
    this.handleAvatarChange();
  }

  @ListenToModel('change:handRaisedAt')
  toggleHandRaised(): void {
    const isRaised = Boolean(this.model.get('handRaisedAt'));
    markOf(this.el, '.js-participant-hand', isRaised).hidden = !isRaised;
  }

  toggleTalking(isTalking: boolean): void {
    this.el.classList.toggle('conference-participant--active', isTalking);
  }

  changeMaxVideoBitrate(): void {
    limitVideo(this.model, this.options.state);
  }

  @ListenToModel('destroy')
  remove(): this {
    // Set before anything is taken down, so that whatever the following steps set off finds the
    // tile marked as removed.
    this.isRemoved = true;
    this.videos?.remove();
    this.model.set({ isRendered: false });
    return super.remove();
  }

  private get sending() {
    // Read afresh on each access, so the answer fits the participant of that moment. Without a
    // participant nothing counts as sent.
    const participant = this.model.get('participant');
    return {
      sendsVideo: participant?.isStreamingVideo() ?? false,
      sendsScreen: participant?.isStreamingSecondaryVideo() ?? false,
    };
  }

  private get isInMainArea(): boolean {
    const { isMosaicVideo, stageDocument } = this.options.state.attributes;
    // Narrower than isSeenLarge: a selected member in the mosaic does not count here, even with
    // the full video on.
    return Boolean(this.model.get('selected') && !isMosaicVideo && !stageDocument);
  }

  private showParticipantMicro(): void {
    // A member without a participant is shown with the microphone off.
    const isOff = !this.model.get('participant')?.isStreamingAudio();
    markOf(this.el, '.js-participant-micro', isOff).hidden = !isOff;
  }

  private toggleVideoSwitchBtn(): void {
    const canSwitch = this.sending.sendsVideo && this.sending.sendsScreen;
    const button = markOf(this.el, '.js-switch-media', canSwitch);
    // Read before the button is hidden, because a hidden element cannot keep the focus.
    const hadFocus = button === document.activeElement;
    // Visibility instead of the hidden attribute, so the button keeps its space in the layout.
    button.style.visibility = canSwitch ? 'visible' : 'hidden';
    // Or the keyboard would be lost to the page.
    if (hadFocus && !canSwitch) takeFocus(this.el, { preventScroll: true });
  }

  /** Until its camera's first picture comes the member's face is there, and until that of a screen a busy sign. */
  private showArrival(): void {
    // The callbacks given to followFrames and hasFrame may come after the tile is gone.
    if (this.isRemoved) return;
    const { isScreenShown } = this.videos;
    // With no frame yet, a camera gives a visible avatar and no busy sign, while a screen gives a
    // hidden avatar and a busy sign. Once there is a frame both are off. The callback runs this
    // method again.
    const hasFrame = this.videos.hasFrame(() => this.showArrival());
    (this.el.querySelector('.conference-avatar') as HTMLElement).hidden = hasFrame || isScreenShown;
    const content = this.el.querySelector('.js-content-container') as HTMLElement;
    content.ariaBusy = String(isScreenShown && !hasFrame);
  }

  private toggleSwitchMediaIcon(): void {
    // Pressed means that the tile shows the screen.
    this.$('.js-switch-media').attr('aria-pressed', String(this.isSecondaryVideoShow));
  }

  /** It follows the state by itself. */
  private renderSharingNotice(): void {
    const { state } = this.options;
    // A function rather than a value, so the notice can ask again whenever the state changes. Both
    // conditions must hold: a screen is shared and the mosaic is on.
    const getRenderCondition = () => Boolean(state.get('isScreenShared') && state.get('isMosaicVideo'));
    const notice = new ScreenSharingFakeBoardView({ conferenceViewState: state, getRenderCondition });
    this.registerSubview('notice', notice);
    this.$('.js-content-container').append(notice.render().el);
  }
}
