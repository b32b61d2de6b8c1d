import { type ConferenceModel, ConferenceService, callManager, type SessionListener } from '../../call-engine';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHANGE_PARTICIPANT_MEDIA, CHAT_TYPES, CONFERENCE_STATE, MIN_SERVER_VERSION } from '../../core/consts';
import { parseUserAgent } from '../../core/device';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { getChatModelById, refreshChat } from '../../records/chats';
import { route } from '../../records/living';
import { OwnMedia } from '../devices/OwnMedia';
import { Pins } from '../main-area/Pins';
import { TalkingList } from '../main-area/TalkingList';
import { RemoteControl } from '../remote-control/RemoteControl';
import { DocumentSharing } from '../sharing/DocumentSharing';
import { ScreenSharing } from '../sharing/ScreenSharing';
import { stopOwnDocument } from '../sharing/stopOwnDocument';
import { CallUpdates } from '../updates/CallUpdates';
import type { CallWindow } from '../window/CallWindow';
import { CallSession } from './CallSession';
import { LinkWatch } from './LinkWatch';
import { type MediaOrder, MediaOrders } from './MediaOrders';
import { startsWithMicrophone, startValues } from './startValues';

/** These engines list no sound outputs, and play all the same. */
const PLAY_WITHOUT_LISTING = ['Safari', 'Firefox'];

const { OFF } = CHANGE_PARTICIPANT_MEDIA;

/**
 * Everything that begins and ends with one call: the media session, the user's devices, what is shared. It hears the server,
 * the settings and the roles from its creation on (`hear`): the window that shows it opens only after the join.
 */
export class RunningCall {
  readonly state = this.callWindow.state;
  readonly session = new CallSession(() => this.handleTakenElsewhere());
  readonly remoteControl = new RemoteControl(this.callWindow);
  readonly documents = new DocumentSharing(this.callWindow);
  private readonly talking = new TalkingList(this.model, (id, isTalking) =>
    this.callWindow.screens.toggleMemberActiveClass(id, isTalking),
  );
  private readonly ending = new AbortController();
  readonly sharing = new ScreenSharing(this.callWindow, this.remoteControl, this.ending.signal);
  private readonly media = new OwnMedia({
    state: this.state,
    signal: this.ending.signal,
    onChange: () => this.reportOwnMedia(),
  });
  private readonly link = new LinkWatch({
    model: this.model,
    state: this.state,
    signal: this.ending.signal,
  });
  private readonly updates = new CallUpdates(this, () => {
    // Who joins a call that is recorded is told so as its window opens.
    if (this.session.conference) callManager.showConferenceRecordingModal();
  });
  private readonly pins = new Pins(this.model, this.state);
  private readonly stops = this.hear();
  private letChatGo?: () => void;
  /** What the server has told meanwhile has gone by unheard. */
  private hasLostLine = false;

  constructor(
    private readonly callWindow: CallWindow,
    readonly model: ConferenceModel,
    private readonly isCallAnswer: boolean,
  ) {}

  /** Resolves when the user is in the call. Rejects with an "AbortError" when the call ends before. */
  async start(): Promise<void> {
    this.initializeState();
    await this.initializeConference();
  }

  end(): void {
    if (this.ending.signal.aborted) return;
    for (const stop of this.stops) stop();
    this.pins.end();
    this.updates.cancel();
    this.sharing.removeSecondaryStream();
    this.remoteControl.end();
    this.ending.abort();
    this.sharing.stop();
    this.media.end();
    this.talking.stop();
    this.documents.end();
    this.letChatGo?.();
    this.session.leave();
  }

  /** The one rule for who may not speak: an attendee only watches and listens. Getting the floor switches nothing on. */
  private silenceAttendee(): void {
    if (!this.model.isCurrentUserAttendees()) return;
    this.state.set({ microphone: false, camera: false });
    this.sharing.toggleScreenShare(false);
    stopOwnDocument(this.state);
  }

  private handleFlagChange(): void {
    const { state } = this;
    if (this.model.isCurrentUserAttendees()) state.set({ microphone: false, camera: false });
    if (!state.get('microphone')) state.set({ tempMicrophoneEnabled: false });
    this.media.update();
  }

  shareScreen(isWanted?: boolean): void {
    if (!this.model.isCurrentUserAttendees()) this.sharing.toggleScreenShare(isWanted);
  }

  private handlePermission(device: 'microphone' | 'camera', status: string): void {
    if (status === 'denied') this.state.set({ [device]: false });
    this.media.update();
  }

  /** Moderators only switch off. */
  private handleConferenceMediaModify({ conferenceId, media, secondaryMedia }: MediaOrder): void {
    const { state } = this;
    if (conferenceId !== this.model.id) return;
    // Also for a key that is held, but not yet for long enough.
    if (media?.audio === OFF) state.set({ ...this.callWindow.disableTemporaryMicrophone(), microphone: false });
    if (media?.video === OFF) state.set({ camera: false });
    if (secondaryMedia?.audio === OFF && secondaryMedia.video === OFF) this.sharing.toggleScreenShare(false);
  }

  /** All that a call must not miss. What only changes the look of the window is the window's own. */
  private hear(): (() => void)[] {
    const { model, updates } = this;
    const catchUp = () => {
      this.hasLostLine = true;
      this.catchUpWithHands();
      refreshChat(String(model.get('roomID')));
    };
    return [
      route(channel('socket-channel'), {
        [APP_EVENTS.UPDATE_CHAT]: (update) => updates.handleChatConferenceUpdate(update),
        [APP_EVENTS.CONFERENCE_MEDIA_MODIFY]: (order) => this.handleConferenceMediaModify(order),
        [APP_EVENTS.SOCKET_RECONNECT]: catchUp,
        [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: catchUp,
      }),
      route(eventBus, {
        [APP_EVENTS.CONFERENCE_UPDATE]: (answer) => updates.handleUpdateModel(answer),
        [APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT]: (answer) => updates.handleConferenceParticipantAnswer(answer),
        [APP_EVENTS.CONFERENCE_RECORD]: (notice) => updates.handleConferenceRecording(notice),
      }),
      route(channel('app-channel'), {
        [APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED]: (status) => this.handlePermission('microphone', status),
        [APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED]: (status) => this.handlePermission('camera', status),
      }),
      route(this.state, { 'change:microphone change:camera': () => this.handleFlagChange() }),
      route(model, {
        'change:userStatus change:isTempSpeaker change:callType': () => this.silenceAttendee(),
        'change:recording': () => updates.handleUnheardRecording(),
        'change:roomID': () => this.followChat(),
      }),
      route(injector.get('settings.model'), { change: () => this.media.handleSettingsChange() }),
      new MediaOrders(model).hear(),
    ];
  }

  private initializeState(): void {
    const microphone = startsWithMicrophone(this.model, this.isCallAnswer);
    this.state.set({ ...startValues(this.model), microphone });
    void this.switchOffIfMissing('microphone', this.media.prepare());
    if (PLAY_WITHOUT_LISTING.includes(parseUserAgent().browser.family)) return;
    void this.switchOffIfMissing('speaker', injector.get('device.provider').hasAudioOutput());
  }

  /** Nobody has asked for these, so their absence is no failure. The call does not wait for the list of the devices. */
  private async switchOffIfMissing(device: 'microphone' | 'speaker', isThere: Promise<boolean>): Promise<void> {
    const { state } = this;
    try {
      if ((await isThere) || this.ending.signal.aborted) return;
      // The list may be late: one that the user sees being opened does not go off without a word.
      if (state.getDeviceUse(device) !== 'opening') state.set({ [device]: false });
    } catch (error) {
      log.error(`Whether there is a ${device} is not known:`, error);
    }
  }

  private async initializeConference(): Promise<void> {
    const { signal } = this.ending;
    const conference = await this.session.join(this.model, signal, this.createListener());
    this.link.start(conference);
    for (const participant of conference.getParticipants()) {
      this.sharing.noteParticipant(participant);
      this.model.onParticipantJoined(participant);
      this.talking.handleParticipantMediaChanged(participant);
    }
    const me = conference.getMe();
    this.model.onMeJoined(me);
    this.media.publish(me);
    this.state.set({ isRecording: Boolean(this.model.get('recording')) });
    this.talking.setAudioStreamInterval();
    this.followChat();
    this.getRaisedHands();
  }

  private createListener(): Partial<SessionListener> {
    const { model, talking, sharing, callWindow } = this;
    const roster = model.conferenceParticipants;
    return {
      onConnectionSilenceChanged: (isSilent) => this.link.handleSilence(isSilent),
      onParticipantJoined(participant) {
        callWindow.updateParticipantsNumber();
        model.onParticipantJoined(participant);
        // Afterwards: only a member can be brought forward.
        sharing.addSecondaryScreenSharingParticipant(participant);
        roster.onParticipantJoined(participant);
        talking.handleParticipantMediaChanged(participant);
      },
      onParticipantExited(participant) {
        callWindow.updateParticipantsNumber();
        sharing.removeSecondaryScreenSharingParticipant(participant);
        model.onParticipantDisconnected(participant);
        roster.onParticipantDisconnected(participant);
        talking.stopAudioStreamHighlight(participant);
      },
      onParticipantMediaChanged(participant) {
        model.onParticipantMediaChanged(participant);
        roster.onParticipantMediaChanged(participant);
        callWindow.handleMediaChanged(participant);
        talking.handleParticipantMediaChanged(participant);
      },
      onParticipantSecondaryMediaChanged(participant) {
        model.onParticipantSecondaryMediaChanged(participant);
        roster.onParticipantMediaChanged(participant);
        sharing.followParticipant(participant);
        callWindow.handleMediaChanged(participant);
      },
      onConferenceEnded: () => this.handleSessionEnd(CONFERENCE_STATE.finishing),
      onMeExpelled: () => this.handleSessionEnd(CONFERENCE_STATE.talking),
    };
  }

  /** Nothing could be seen or heard any more. The messaging server's word may come later, or not at all. */
  private handleSessionEnd(status: number): void {
    if (!this.ending.signal.aborted) callManager.closeCall(status);
  }

  /** Without an outage the server says so. Until then this device may be the one whose answer came last. */
  private handleTakenElsewhere(): void {
    if (this.hasLostLine || !socketIOManager.isLoginned) this.handleSessionEnd(CONFERENCE_STATE.talking);
  }

  private reportOwnMedia(): void {
    const { me } = this.session;
    if (!me || this.ending.signal.aborted) return;
    this.model.onParticipantMediaChanged(me);
    this.model.conferenceParticipants.onParticipantMediaChanged(me);
    this.callWindow.handleMediaChanged(me);
    this.talking.handleParticipantMediaChanged(me);
  }

  /** Again after a move: the chat of the room in which the call is now. */
  private followChat(): void {
    if (!this.session.conference) return;
    const { state } = this;
    this.letChatGo?.();
    this.letChatGo = undefined;
    const roomID = String(this.model.get('roomID'));
    const isCurrent = () => !this.ending.signal.aborted && this.model.get('roomID') === roomID;
    getChatModelById({
      roomID,
      success: (fetched, chat) => {
        const letGo = fetched ? () => fetched.release() : chat.hold();
        if (!isCurrent()) {
          letGo();
          return;
        }
        this.letChatGo = letGo;
        state.set({ chatModel: chat });
        eventBus.trigger(APP_EVENTS.CHAT_MODEL_UPDATED);
      },
      error: () => isCurrent() && state.set({ chatModel: null }),
    });
  }

  /** The socket was down. A hand that was lowered meanwhile could else never be raised again. */
  private catchUpWithHands(): void {
    const { model, state } = this;
    if (!this.hasHands) return;
    this.getRaisedHands();
    const before = new Map(model.members.map((member) => [member, member.get('handRaisedAt')]));
    model.conferenceParticipants.fetch({
      success: () => {
        if (this.ending.signal.aborted) return;
        model.takeListedHands(before);
        state.set({ isHandRaised: Boolean(model.members.findWhere({ me: true })?.get('handRaisedAt')) });
      },
    });
  }

  private get hasHands(): boolean {
    const kind = this.model.get('typeUnion');
    const canRaise = kind === undefined || kind === CHAT_TYPES.PHONE || kind === CHAT_TYPES.ROOM;
    return canRaise && compareAvailabilityFeatures(MIN_SERVER_VERSION.SHOW_HAND_RAISED_USER_TO_ALL);
  }

  private getRaisedHands(): void {
    if (!this.hasHands) return;
    ConferenceService.getHandRaisingCount(
      String(this.model.id),
      (answer) => this.ending.signal.aborted || this.state.set({ raisedHands: answer?.count ?? 0 }),
      () => log.error("Can't get raising hand count"),
    );
  }
}
