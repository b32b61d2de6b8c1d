import type { ConferenceMemberModel, Participant, VeskoMediaStream } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { CONFERENCE_TYPES } from '../../core/consts';
import {
  conferenceCurrentParticipantTemplate,
  copyFrame,
  followFrames,
  hasFrame,
  largeVideo,
  participantAvatar,
  selectMember,
  sendsPicture,
} from '../participants';
import type { CallWindow } from '../window/CallWindow';

/** The large picture of the window: the selected member, or whoever is picked while nobody is selected. */
export class MainVideo {
  constructor(private readonly callWindow: CallWindow) {
    followFrames(callWindow.el, (video) => video === this.video && this.showArrival());
  }

  get selectedMember(): ConferenceMemberModel | undefined {
    return this.callWindow.model.members.find((member) => Boolean(member.get('selected')));
  }

  renderVideoStream(): void {
    const { callWindow, selectedMember } = this;
    if (!callWindow.conference || !this.video) return;
    const pick = selectedMember ? undefined : this.pickMember();
    // A silent one would keep the place when somebody begins to speak.
    if (pick && sendsPicture(pick.get('participant'))) {
      callWindow.model.members.unselect();
      // The window hears of it, and comes back here with somebody to show.
      pick.set({ selected: true, isPinned: pick.isMe() });
      return;
    }
    this.show(selectedMember);
    callWindow.handleToggleVideoBorder();
  }

  /** Somebody's media have changed: does that concern the large picture? */
  handleMediaChanged(participant?: Participant): void {
    if (!participant) return;
    const { selectedMember } = this;
    const isShown = selectedMember?.get('participant')?.getId() === participant.getId();
    const isIdle = !selectedMember || selectedMember.isMe() || !sendsPicture(selectedMember.get('participant'));
    if (isShown || (isIdle && sendsPicture(participant))) this.renderVideoStream();
  }

  /** Whoever shares has the large picture. Afterwards it is the screen that is still shared, and never the user's own. */
  giveWay(participant: Participant): void {
    const { selectedMember } = this;
    if (selectedMember?.id !== participant.getId()) return;
    const { model, conference, state } = this.callWindow;
    const latest = state.get('screenSharingParticipants')?.at(-1);
    const other = selectedMember.isMe() ? model.members.findFirstWithStreamingVideo(conference?.getMe()) : undefined;
    const next = latest ? model.members.get(latest.getId()) : other;
    if (next) selectMember(model.members, next);
  }

  setMediaStream(stream: VeskoMediaStream | null): void {
    const { video } = this;
    if (!video) return;
    video.mediaStream = stream;
    video.dataset.state = stream ? 'play' : 'stop';
  }

  private get video(): HTMLVideoElement | undefined {
    return this.callWindow.$('#video')[0] as HTMLVideoElement | undefined;
  }

  private pickMember(): ConferenceMemberModel | undefined {
    const { model, state, conference } = this.callWindow;
    const { members } = model;
    const isOwnConference =
      model.get('callType') === CONFERENCE_TYPES.CONFERENCE &&
      model.get('userInitiate') === loginUserManager.getUserId();
    if (isOwnConference) return members.find((member) => member.isMe());
    if (state.get('fullScreen')) return undefined;
    return members.findFirstWithStreamingVideo(conference?.getMe()) ?? undefined;
  }

  private show(selected: ConferenceMemberModel | undefined): void {
    const { callWindow } = this;
    const { model, conference, state } = callWindow;
    const me = conference?.getMe();
    const member = selected ?? model.members.get(me?.getId() ?? '');
    const participant = member?.get('participant') ?? me;
    if (!member || !participant) return;

    const $area = callWindow.$('.js-current-participant').html(
      conferenceCurrentParticipantTemplate({
        layout: state.get('layout'),
        name: member.shownName,
        avatar: participantAvatar(member),
        audio: participant.isStreamingAudio(),
        isNotPrivate: !model.isBetweenTwo,
      }),
    );
    let stream = this.streamOf(participant, member);
    const isOwn = participant === me;
    const isScreen = stream !== null && stream === participant.getSecondaryMediaStream();
    if (isOwn && isScreen && state.get('isScreenShared') && !state.get('modal')) {
      callWindow.screens.renderScreenSharingFakeBoard(
        () => Boolean(state.get('isScreenShared') && !state.get('modal')) && participant.isStreamingSecondaryVideo(),
      );
      stream = null;
    }
    $area.find('.js-participant-info').prop('hidden', !state.get('isUserNameVisibility'));
    $area.find('.conference-participant__control').css('visibility', state.get('isToolsVisible') ? '' : 'hidden');
    this.video?.classList.toggle('conference-video--screen', isScreen);
    this.video?.classList.toggle('conference-video--my-camera', isOwn && !isScreen);
    const still = stream && copyFrame(callWindow.el, stream);
    this.setMediaStream(stream);
    if (still && this.video) {
      still.className = `${this.video.className} js-still`;
      $area.prepend(still);
    }
    this.showArrival();
  }

  /**
   * As in the tiles: the face until a camera's first picture comes, and a busy sign until that of a screen. One that was
   * flowing in a tile stands still meanwhile: measured, the large element needs up to a second for its own.
   */
  private showArrival(): void {
    const { video, callWindow } = this;
    if (!video) return;
    const isWanted = video.mediaStream !== null;
    const isScreen = video.classList.contains('conference-video--screen');
    const isComing = isWanted && !hasFrame(video, () => this.showArrival());
    if (!isComing) callWindow.$('.js-still').remove();
    const isAwaited = isComing && callWindow.$('.js-still').length === 0;
    callWindow.$('.js-current-participant .conference-avatar').prop('hidden', isWanted && (isScreen || !isAwaited));
    callWindow.$('.conference-participant--current').attr('aria-busy', String(isScreen && isAwaited));
  }

  /** Where the member's tile was told to show the other picture, the large one shows what the tile does not. */
  private streamOf(participant: Participant, member: ConferenceMemberModel): VeskoMediaStream | null {
    if (!sendsPicture(participant)) return null;
    return largeVideo(member) === 'screen' ? participant.getSecondaryMediaStream() : participant.getMediaStream();
  }
}
