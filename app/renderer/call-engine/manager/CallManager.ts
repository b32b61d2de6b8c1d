import { MODAL_TYPE, ModalsStore } from '../../components/kit/modals';
import { type ConfirmModalOptions, ConfirmModalView } from '../../components/popup';
import { loggable, timeStamp } from '../../connection/logging';
import { OUTDATED, type RequestFailure, wasAborted } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import type { SocketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CALL_DIRECTIONS, CALL_TARGETS, CONFERENCE_STATE, callFailedUserBusy } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { log as pageLog, type WebLogger } from '../../core/logging';
import type { SoundManager } from '../../core/sounds';
import type { CallManagerFace } from '../../records/calls';
import { followConferences } from '../../records/chats';
import { route } from '../../records/living';
import { loginByLinkState } from '../../records/rooms';
import { ConferenceCollection } from '../conference/ConferenceCollection';
import { ConferenceModel } from '../conference/ConferenceModel';
import { ConferenceService } from '../conference/ConferenceService';
import { ConferenceStateModel } from '../conference/ConferenceStateModel';
import { followConferenceEvents } from '../conference/followConferenceEvents';
import type { ConferenceEvent } from '../conference/livingConferences';
import type { ConferenceAttributes } from '../conference/records';
import { VeskoSDK } from '../library';
import { callScreens, type MediaSettingsDialog } from './CallScreens';
import { CurrentCall } from './CurrentCall';
import { callFailureTexts } from './callFailureTexts';
import { GuestJoin } from './GuestJoin';
import { type CompleteWish, dialledConference, isCompleteWish, type OutgoingCall } from './outgoingCall';
import { showRecordingNotice } from './recordingNotice';

const REQUEST_LIMIT_MS = 20_000;

type Room = { roomID?: string | null };

/** Tells users who look elsewhere that somebody calls, for as long as it rings. */
interface CallNotifier {
  handleIncomingCallRequest(conference: ConferenceModel): void;
}

interface RoomUpdate extends Room {
  users?: { id: string; status?: number }[];
  usersCount?: number;
}

/**
 * The one place that turns wishes and server events into calls: idle, being placed, dialled or ringing (with a call
 * request), or answered (with the window). It stays silent about a call that has ended while something was awaited:
 * `endedCalls` tells whether it has.
 */
export class CallManager extends CurrentCall implements CallManagerFace {
  declare conferenceCollection: ConferenceCollection;
  settingsMainView?: MediaSettingsDialog;
  confirmationView?: ConfirmModalView;
  /** The windows open one after another. */
  conferenceChainPromise: Promise<void> = Promise.resolve();
  timeoutID?: ReturnType<typeof setTimeout>;
  declare private socketIOManager: SocketIOManager;
  declare private notificationManager?: CallNotifier;
  declare private soundManager: SoundManager;
  private log = pageLog;
  private stops: (() => void)[] = [];
  private readonly guestJoin = new GuestJoin(this);

  init(
    socketIOManager: SocketIOManager,
    notificationManager: CallNotifier | undefined,
    _deviceProvider: unknown,
    _mediaStreamService: unknown,
    soundManager: SoundManager,
    log: WebLogger,
  ): void {
    this.removeEventListeners();
    Object.assign(this, { socketIOManager, notificationManager, soundManager, log });
    this.conferenceChainPromise = Promise.resolve();
    this.conferenceState = new ConferenceStateModel();
    this.conferenceCollection = new ConferenceCollection(undefined, { currentCall: () => this.conference });
    this.conferenceView = null;
    this.guestJoin.reset();
    this.resetState();
    VeskoSDK.sessions ??= new Map();
    this.initListening();
  }

  initListening(): void {
    const cancel = (event?: ConferenceEvent) => this.handleCancelConference(event);
    this.conferenceCollection.on('expire', (conference) => conference === this.conference && this.closeCall());
    channel('call-radio').reply(APP_EVENTS.CALL_INFO_GET, () => ({
      isCalling: this.isCalling,
      conference: this.conference,
    }));
    this.stops = [
      route(eventBus, {
        [APP_EVENTS.START_INCOMING_CALL]: (call) => this.handleIncomingCallRequest(call),
        [APP_EVENTS.START_OUTGOING_CALL]: (call) => this.handleOutgoingCallRequest(call),
        [APP_EVENTS.CONFERENCE_RECORD]: (event) => this.handleConferenceRecording(event),
        [APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT]: cancel,
        [APP_EVENTS.CONFERENCE_CANCEL_MINE]: cancel,
        [APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER]: cancel,
        [APP_EVENTS.CONFERENCE_CANCEL_MINE_ANOTHER]: cancel,
        [APP_EVENTS.CONFERENCE_ANSWER_MINE]: (event) => this.handleIncomingConferenceStart(event),
        [APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT]: (event) => this.handleOutgoingConferenceStart(event),
        [APP_EVENTS.CONFERENCE_ANSWER_FAILED]: () => this.handleConferenceAnswerFailed(),
        [APP_EVENTS.CONFERENCE_EXIT]: () => this.closeCall(),
        [APP_EVENTS.CONFERENCE_EXIT_MINE]: (event) => this.handleConferenceExitMine(event),
        [APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER]: (event) => this.handleConferenceRejectAnother(event),
        [APP_EVENTS.USER_LOGIN]: () => this.handleUserLogin(),
        [APP_EVENTS.TOGGLE_NEW_GROUP]: (isOpen) => this.toggleNewGroup(isOpen),
        [APP_EVENTS.DELETE_ROOM]: (room) => this.handleRoomRemove(room),
        [APP_EVENTS.OPEN_JOIN_GROUP_MODAL]: () => this.handleOpenJoinModal(),
        [APP_EVENTS.APP_MODAL_JOIN_CALL_VIEW]: () => this.handleJoinCallModal(),
        [APP_EVENTS.ROUTE_CHANGE]: () => this.changeRoute(),
      }),
      route(channel('socket-channel'), {
        [APP_EVENTS.SOCKET_CONNECT]: () => this.handleUserLogin(),
        [APP_EVENTS.UPDATE_CHAT]: (update) => this.handleChatConferenceUpdate(update),
      }),
      // Only now: the records and the chats rely on finding the call as the manager leaves it.
      followConferenceEvents(),
      followConferences(this.conferenceCollection),
    ];
  }

  removeEventListeners(): void {
    for (const stop of this.stops.splice(0)) stop();
  }

  stopListening(): void {
    this.handleUserLogout();
    this.removeEventListeners();
    channel('call-radio').stopReplying(APP_EVENTS.CALL_INFO_GET);
  }

  // Placing a call

  handleOutgoingCallRequest(call: OutgoingCall): void {
    if (!isCompleteWish(call)) return;
    if (!this.canCall(call.roomID)) return;
    const { isRinging } = this;
    this.isCalling = true;
    this.connectingSign.show();
    this.placedRoomID = call.roomID;
    const { endedCalls } = this;
    ConferenceService.createConference(
      call.isExternal ? CALL_TARGETS.EXTERNAL : call.typeUnion,
      call.targetID,
      call.callType,
      call.selectedParticipants,
      call.excludedParticipants,
      (created) => this.handleConferenceCreated(call, created),
      (failure) => {
        if (isRinging) this.connectingSign.hide();
        else if (this.endedCalls === endedCalls) this.resetState();
        this.showCreationFailure(call, failure);
      },
    );
  }

  private handleConferenceCreated(call: CompleteWish, created: Parameters<typeof dialledConference>[1]): void {
    this.isCalling = true;
    this.placedRoomID = undefined;
    this.conference = this.register(dialledConference(call, created));
    if (created.availableConfExist) {
      this.markAnswered();
      this.emit('conference_answer');
    } else {
      this.log.debug(`Show the outgoing call window, confId: ${created.confId}${timeStamp()}`);
      this.showCallRequest();
      this.emit('conference_create');
    }
  }

  private showCreationFailure(call: CompleteWish, failure: RequestFailure): void {
    const isNoNews = failure === OUTDATED || wasAborted(failure);
    if (isNoNews || failure.status === 401 || failure.status === 404) return;
    const isRunning =
      Boolean(call.roomID) && Boolean(this.conferenceCollection.findWhere({ roomID: call.roomID as string }));
    const { title, message, infoMessage } = callFailureTexts(failure, isRunning);
    this.showConfirmationView(title, message, infoMessage);
  }

  // Being called

  handleIncomingCallRequest(call: ConferenceAttributes): void {
    const { id, userInitiate, silentNotification } = call;
    if (!id || userInitiate === loginUserManager.getUserId()) return;
    const record = { ...call, _id: id, direction: CALL_DIRECTIONS.INCOMING };
    if (this.isCalling) {
      // Two who call each other at the same moment meet in one call: the server's answer will say so.
      const isAlsoPlaced = this.placedRoomID && this.placedRoomID === call.roomID;
      if (this.conference?.id === id || isAlsoPlaced) return;
      this.socketIOManager.emit('conference_reject', { confId: id, rejectType: callFailedUserBusy });
      this.register({ ...record, status: CONFERENCE_STATE.talking });
      return;
    }
    eventBus.trigger(APP_EVENTS.INCOMING_CALL);
    this.conference = this.register({ ...record, status: CONFERENCE_STATE.calling });
    this.isCalling = true;
    this.emit('conference_received');
    if (this.isChatMuted() || silentNotification) {
      this.resetState();
    } else {
      this.log.debug(`Show the incoming call window, confId: ${id}${timeStamp()}`);
      this.showCallRequest();
    }
  }

  showCallRequest(): void {
    const { conference } = this;
    if (!conference) return;
    const { CallRequestView } = callScreens();
    const request = new CallRequestView({ model: conference, onClose: () => this.leaveRinging() });
    this.callRequestView?.remove();
    this.callRequestView = request;
    this.connectingSign.hide();

    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        this.log.debug(`Remove incoming conference ${conference.id} request by timeout${timeStamp()}`);
        request.close();
      }, REQUEST_LIMIT_MS);
    };
    if (conference.isIncoming() && !conference.isPrivate()) limit();
    // From then on the server has as long to confirm the answer.
    request.once('answer', () => {
      this.markAnswered();
      limit();
    });
    request.once('remove', () => clearTimeout(timer));

    const linkState = loginByLinkState.read();
    const isJoiningByLink = 'isJoinGroupByLinkCompleted' in linkState;
    if (!isJoiningByLink || linkState.isJoinGroupByLinkCompleted) {
      request.render();
      if (conference.isIncoming()) this.notificationManager?.handleIncomingCallRequest(conference);
    }
    if (isJoiningByLink) {
      loginByLinkState.merge({ isJoinGroupByLinkCompleted: true, chatModel: undefined, linkUrl: undefined });
    }
  }

  // Answered

  handleIncomingConferenceStart(event?: ConferenceEvent & { participantToken?: string }): void {
    if (!this.isCalling || this.isOfAnother(event) || !event?.participantToken) return;
    this.soundManager.stopRingtone();
    this.soundManager.startStartCall();
    this.markAnswered();
    this.conference?.set({ participantToken: event.participantToken });
    this.openConferenceView();
  }

  handleOutgoingConferenceStart(event?: ConferenceEvent): void {
    const direction = this.conference?.get('direction');
    this.log.debug(`handleOutgoingConferenceStart, ${this.isCalling}, ${direction}${timeStamp()}`);
    if (!this.isCalling || this.isOfAnother(event) || direction !== CALL_DIRECTIONS.OUTGOING) return;
    this.soundManager.stopRingtone();
    this.markAnswered();
    this.openConferenceView();
  }

  openConferenceView(): void {
    const { endedCalls } = this;
    this.conferenceChainPromise = this.conferenceChainPromise.then(() => this.openWindow(endedCalls));
  }

  private async openWindow(endedCalls: number): Promise<void> {
    const { conference, conferenceState } = this;
    this.log.debug(`openConferenceView, ${Boolean(this.conferenceView?.isRendered)}${timeStamp()}`);
    const hasEnded = () => this.endedCalls !== endedCalls;
    if (!conference || hasEnded() || this.conferenceView?.isRendered) return;
    const isCallAnswer = this.callRequestView !== null;
    this.removeCallRequest();
    this.connectingSign.show();
    try {
      if (!this.conferenceView) {
        const ConferenceView = await callScreens().loadConferenceView();
        this.conferenceView = new ConferenceView({ conferenceState });
      }
      if (!hasEnded()) await this.conferenceView.initConference({ model: conference, isCallAnswer });
      if (hasEnded()) {
        this.conferenceView.remove();
        return;
      }
      this.conferenceView.render();
      this.connectingSign.hide();
      conference.set({ active: true });
      eventBus.trigger(APP_EVENTS.CONFERENCE_START, conference);
      if (conference.get('recording')) this.showConferenceRecordingModal();
    } catch (error) {
      if (hasEnded()) {
        this.conferenceView?.remove();
      } else {
        this.log.error(`Conference rendering failed, error: ${loggable(error)}`);
        this.finishConference(conference.attributes);
      }
    }
  }

  showConferenceRecordingModal(): void {
    clearTimeout(this.timeoutID);
    this.timeoutID = showRecordingNotice(() => this.finishConference(this.conference?.attributes ?? {}));
  }

  handleConferenceRecording(event?: ConferenceEvent & { status?: number }): void {
    if (!this.isOfAnother(event)) this.conference?.set({ recording: Boolean(event?.status) });
  }

  // The end of a call

  finishConference({ roomID }: Room): void {
    this.end('conference_exit', roomID);
  }

  cancelConference({ roomID }: Room): void {
    this.end('conference_cancel', roomID);
  }

  private end(command: string, roomID: Room['roomID']): void {
    if (!this.conference || (this.conference.get('roomID') ?? null) !== (roomID ?? null)) return;
    this.emit(command);
    this.closeCall();
  }

  /** Sends nothing: whoever calls it has told the server, or has it from there. */
  closeCall(status: number = CONFERENCE_STATE.finishing): void {
    const { conference } = this;
    this.removeCallRequest();
    this.conferenceView?.remove();
    // First: whatever follows the record asks whether the user is in the call.
    this.resetState();
    conference?.set({ active: false, status });
    eventBus.trigger(APP_EVENTS.CONFERENCE_END);
    clearTimeout(this.timeoutID);
    ModalsStore.getState().closeModal(MODAL_TYPE.CONFIRMATION);
  }

  handleCancelConference(event?: ConferenceEvent): void {
    if (this.isCalling && this.isCurrent(event)) this.closeCall();
  }

  handleConferenceExitMine(event?: ConferenceEvent): void {
    if (this.isCalling && this.isCurrent(event)) this.closeCall(this.conference?.statusWithoutMe());
  }

  handleConferenceRejectAnother(event?: ConferenceEvent): void {
    if (!this.isCalling || !this.conference?.isIncoming() || !this.isCurrent(event)) return;
    this.removeCallRequest();
    this.leaveRinging();
  }

  /** A group call that the user does not take rings no longer here, and goes on without them. */
  private leaveRinging(): void {
    const { conference } = this;
    this.resetState();
    if (conference?.isIncoming() && !conference.isPrivate()) conference.set({ status: CONFERENCE_STATE.talking });
  }

  handleConferenceAnswerFailed(): void {
    if (!this.isCalling) return;
    if (this.callRequestView) this.callRequestView.close();
    else this.conference?.reject();
    this.closeCall(CONFERENCE_STATE.talking);
    const text = (key: string) => localizationManager.get(key);
    this.showConfirmationView(text('unexpected-error'), text('unexpected-error-call'));
  }

  handleRoomRemove({ roomID }: Room): void {
    const conference = roomID && this.conferenceCollection.findWhere({ roomID });
    if (!conference) return;
    if (conference === this.conference) {
      // Who deletes the chat of a private call leaves it. The other one would wait there alone.
      if (!this.callRequestView) this.emit('conference_exit');
      this.closeCall(CONFERENCE_STATE.talking);
    }
    conference.destroy();
  }

  handleUserLogout(): void {
    if (this.conferenceView?.isRendered) this.conferenceView.closeConference();
    else if (this.conference && !this.isRinging) this.finishConference(this.conference.attributes);
    if (this.isCalling) this.closeCall();
    for (const conference of [...this.conferenceCollection.models]) conference.destroy();
    this.resetState();
  }

  // What happens around a call

  async handleUserLogin(): Promise<void> {
    try {
      await this.conferenceCollection.fetch();
    } catch (failure) {
      this.log.warn('The running conferences are not known', loggable(failure));
      return;
    }
    await this.handleExternalUserLogin();
  }

  handleExternalUserLogin(): Promise<void> {
    return this.guestJoin.run();
  }

  handleJoinCallModal(): Promise<void> {
    return this.handleExternalUserLogin();
  }

  /** An answered call goes on under the question whether to join a group. */
  handleOpenJoinModal(): void {
    if (!this.callRequestView || this.isAnswered) return;
    this.removeCallRequest();
    this.resetState();
  }

  handleChatConferenceUpdate(update?: RoomUpdate): void {
    const conference = update?.roomID && this.conferenceCollection.findWhere({ roomID: update.roomID });
    if (!conference) return;
    const own = update.users?.find(({ id }) => id === loginUserManager.getUserId());
    if (own) {
      conference.set({ userStatus: own.status });
      if (conference === this.conference && conference.isCurrentUserAttendees()) {
        this.conferenceState.set({ microphone: false, camera: false });
      }
    }
    if (update.usersCount) conference.set({ usersCount: update.usersCount });
  }

  changeRoute(): void {
    if (this.isCalling && this.conferenceView?.isRendered) this.conferenceView.onSmallScreen();
  }

  toggleNewGroup(isOpen: boolean): void {
    if (this.isCalling && this.conferenceView?.isRendered) this.conferenceView.toggleNewGroup(isOpen);
  }

  handleLanguageChange(): void {
    if (this.isCalling && this.conferenceView?.isRendered) this.conferenceView.render();
  }

  async openMediaSettings(isJoining = false, call: OutgoingCall = {}): Promise<void> {
    const SettingsMainView = await callScreens().loadSettingsView?.();
    if (!SettingsMainView) return;
    this.settingsMainView?.remove();
    const onSubmit = isJoining ? () => eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, call) : undefined;
    this.settingsMainView = new SettingsMainView({ isSingleSetting: true, active: 'media', onSubmit });
    this.settingsMainView.render();
    document.getElementById('main-modal')?.append(this.settingsMainView.el);
  }

  showConfirmationView(
    title: string,
    message: string,
    infoMessage?: string,
    buttons?: Pick<ConfirmModalOptions, 'submits' | 'cancelBtn'>,
  ): void {
    this.confirmationView?.remove();
    const cancelBtn = localizationManager.get('close');
    this.confirmationView = new ConfirmModalView({ title, message, infoMessage, cancelBtn, ...buttons }).open();
  }

  private removeCallRequest(): void {
    this.callRequestView?.remove();
    this.callRequestView = null;
  }

  private register(record: ConferenceAttributes): ConferenceModel {
    const known = this.conferenceCollection.get(record._id as string);
    if (known) return known.set(record);
    const conference = new ConferenceModel(record);
    this.conferenceCollection.add(conference);
    return conference;
  }

  private isCurrent(event?: ConferenceEvent): boolean {
    return this.conference !== null && event?.confId === this.conference.id;
  }

  private isOfAnother(event?: ConferenceEvent): boolean {
    return Boolean(event?.confId) && !this.isCurrent(event);
  }

  private emit(name: string): void {
    this.socketIOManager.emit(name, { confId: this.conference?.id });
  }
}

export const callManager = new CallManager();
