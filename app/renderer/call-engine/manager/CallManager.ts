import { loggable, timeStamp } from '../../connection/logging';
import { isUnanswered, OUTDATED, type RequestFailure, UNTIL_ANSWERED, wasAborted } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { type SocketIOManager, sentEvents } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import {
  CALL_DIRECTIONS,
  CALL_TARGETS,
  CONFERENCE_STATE,
  callFailedUserBusy,
  conferenceStatus,
} from '../../core/consts';
import type { RoomUpdate } from '../../core/helpers';
import type { ServiceSet } from '../../core/injector';
import type { WebLogger } from '../../core/logging';
import type { SoundManager } from '../../core/sounds';
import type { CallManagerFace, OutgoingCall } from '../../records/calls';
import { followConferences } from '../../records/chats';
import { route } from '../../records/living';
import { ConferenceCollection } from '../conference/ConferenceCollection';
import { ConferenceModel } from '../conference/ConferenceModel';
import { ConferenceService, type CreatedConference } from '../conference/ConferenceService';
import { ConferenceStateModel } from '../conference/ConferenceStateModel';
import { followConferenceEvents } from '../conference/followConferenceEvents';
import type { ConferenceEvent } from '../conference/livingConferences';
import { describeMovedCall, type MoveNotice } from '../conference/movedCall';
import type { ConferenceAttributes } from '../conference/records';
import type { RecordingNotice } from '../events';
import { VeskoSDK } from '../library';
import { callFailureTexts } from './callFailureTexts';
import type { Answered, CallPhase, Placing, Ringing } from './callPhase';
import { GuestJoin } from './GuestJoin';
import { LateFarewells } from './LateFarewells';
import { type CompleteWish, dialledConference, isCompleteWish } from './outgoingCall';
import { fetchOwnEntry, ownStatusIn } from './ownPlace';
import { type CallNotifier, type CallRoom, ShownCall } from './ShownCall';
import { hasRung, UnheardCalls } from './UnheardCalls';

const ANSWER_LIMIT_MS = 10_000;

/** The one place that turns wishes and server events into calls, phase by phase. */
export class CallManager extends ShownCall implements CallManagerFace {
  conferenceCollection = this.createCollection();
  declare private soundManager: SoundManager;
  private stops: (() => void)[] = [];
  private readonly guestJoin = new GuestJoin(this);
  private readonly unheardCalls = new UnheardCalls();
  private readonly lateFarewells = new LateFarewells({
    find: (confId) => this.conferenceCollection.get(confId),
    isCurrent: (command) => this.isCurrent(command),
    isPlacing: () => this.phase.name === 'placing',
  });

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
    this.conferenceCollection = this.createCollection();
    this.conferenceView = null;
    this.guestJoin.reset();
    this.resetState();
    VeskoSDK.sessions ??= new Map();
    this.initListening();
  }

  initListening(): void {
    const cancel = (event?: ConferenceEvent) => this.handleCancelConference(event);
    this.conferenceCollection.on('expire', (conference) => {
      if (conference === this.conference) this.closeCall();
      // In place of the server's notice: without it the sidebar takes the call for a ringing one, and shows none as missed.
      eventBus.trigger(APP_EVENTS.SIDEBAR_CALL_NOTIFICATION_HIDE);
    });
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
        [APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER]: (event) => this.handleAnswerElsewhere(event),
        [APP_EVENTS.CONFERENCE_CANCEL_MINE_ANOTHER]: cancel,
        [APP_EVENTS.CONFERENCE_ANSWER_MINE]: (event) => this.handleIncomingConferenceStart(event),
        [APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT]: (event) => this.handleOutgoingConferenceStart(event),
        [APP_EVENTS.CONFERENCE_ANSWER_FAILED]: (event) => this.handleConferenceAnswerFailed(event),
        [APP_EVENTS.CONFERENCE_EXIT]: () => this.closeCall(),
        [APP_EVENTS.CONFERENCE_EXIT_MINE]: (event) => this.handleConferenceExitMine(event),
        [APP_EVENTS.CONFERENCE_REJECT_MINE]: (event) => this.handleConferenceReject(event),
        [APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER]: (event) => this.handleConferenceReject(event),
        [APP_EVENTS.CONFERENCE_MOVED]: (notice) => this.handleConferenceMove(notice),
        [APP_EVENTS.USER_LOGIN]: () => this.handleUserLogin(),
        [APP_EVENTS.TOGGLE_NEW_GROUP]: (isOpen) => this.toggleNewGroup(isOpen),
        [APP_EVENTS.DELETE_ROOM]: (room) => this.handleRoomRemove(room),
        [APP_EVENTS.OPEN_JOIN_GROUP_MODAL]: () => this.handleOpenJoinModal(),
        [APP_EVENTS.APP_MODAL_JOIN_CALL_VIEW]: () => this.handleJoinCallModal(),
        [APP_EVENTS.ROUTE_CHANGE]: () => this.changeRoute(),
      }),
      route(channel('socket-channel'), {
        [APP_EVENTS.SOCKET_CONNECT]: () => this.handleUserLogin(),
        [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: () => this.catchUpWithCalls(),
        [APP_EVENTS.UPDATE_CHAT]: (update) => this.handleChatConferenceUpdate(update),
      }),
      route(sentEvents, { conference_answer: () => this.limitAnswer() }),
      this.lateFarewells.hear(),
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
    const { phase } = this;
    if (phase.name === 'ringing') {
      phase.request.startIncomingAudioCall();
      return;
    }
    const placing: Placing = this.enter({ name: 'placing', roomID: call.roomID });
    void this.prepareWindow();
    ConferenceService.createConference(
      call.isExternal ? CALL_TARGETS.EXTERNAL : call.typeUnion,
      call.targetID,
      call.callType,
      call.selectedParticipants,
      call.excludedParticipants,
      (created) => {
        if (this.phase === placing) this.handleConferenceCreated(call, created);
        else if (!created.availableConfExist) this.withdraw(call, created.confId);
      },
      (failure) => {
        if (isUnanswered(failure) && !wasAborted(failure)) this.handleUnheardCall(call);
        if (this.phase !== placing) return;
        this.resetState();
        if (placing.crossing) this.handleIncomingCallRequest(placing.crossing);
        else this.showCreationFailure(call, failure);
      },
    );
  }

  /** A call that is wished for no more has rung nobody yet, but the server takes the user for busy. */
  private withdraw({ roomID }: CompleteWish, confId: string): void {
    const { phase } = this;
    const isWishedAgain = phase.name === 'placing' ? phase.roomID === roomID : this.conference?.id === confId;
    if (!isWishedAgain) this.socketIOManager.emit('conference_cancel', { confId });
  }

  private handleUnheardCall(call: CompleteWish): void {
    this.unheardCalls.add(call);
    // Otherwise the line's return does the same.
    if (this.socketIOManager.isLoginned) void this.handleUserLogin();
  }

  protected hangUp(): void {
    const { phase, conference } = this;
    if (conference) this.finishConference(conference.attributes);
    else this.resetState();
    if (phase.name === 'placing' && phase.crossing) this.handleIncomingCallRequest(phase.crossing);
  }

  private handleConferenceCreated(call: CompleteWish, created: CreatedConference): void {
    const conference = this.register(dialledConference(call, created));
    if (created.availableConfExist) {
      this.markAnswered(conference);
      this.emit('conference_answer');
    } else {
      this.log.debug(`Show the outgoing call window, confId: ${created.confId}${timeStamp()}`);
      this.showCallRequest(conference);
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
    const { phase } = this;
    if (phase.name === 'placing' && phase.roomID && phase.roomID === call.roomID) {
      phase.crossing = call;
      return;
    }
    if (this.isCalling) {
      if (this.conference?.id === id) return;
      this.socketIOManager.emit('conference_reject', { confId: id, rejectType: callFailedUserBusy });
      this.register({ ...record, status: CONFERENCE_STATE.talking });
      return;
    }
    if (this.lateFarewells.refuseAgain(id)) {
      this.register({ ...record, status: CONFERENCE_STATE.talking });
      return;
    }
    eventBus.trigger(APP_EVENTS.INCOMING_CALL);
    const conference = this.register({ ...record, status: CONFERENCE_STATE.calling });
    this.socketIOManager.emit('conference_received', { confId: id });
    if (this.isChatMuted(conference) || silentNotification) return;
    this.log.debug(`Show the incoming call window, confId: ${id}${timeStamp()}`);
    this.showCallRequest(conference);
  }

  /** Without a line it rings for nobody any more. One that the server still lists rings on. */
  protected async checkRinging(): Promise<void> {
    const { phase } = this;
    const isKnown = this.conferenceCollection.fetch().then(
      () => true,
      () => false,
    );
    const isInTime = new Promise<false>((resolve) => setTimeout(resolve, ANSWER_LIMIT_MS, false));
    if ((await Promise.race([isKnown, isInTime])) || this.phase !== phase || phase.name !== 'ringing') return;
    if (phase.conference.isIncoming()) this.conferenceCollection.trigger('expire', phase.conference);
    else phase.request.close();
  }

  // Answered

  handleIncomingConferenceStart(event?: ConferenceEvent & { participantToken?: string }): void {
    const { phase } = this;
    if (!isTakeable(phase) || this.isOfAnother(event) || !event?.participantToken) return;
    this.soundManager.stopRingtone();
    this.soundManager.startStartCall();
    phase.conference.set({ participantToken: event.participantToken });
    this.openAnswered(phase);
  }

  handleOutgoingConferenceStart(event?: ConferenceEvent): void {
    const { phase } = this;
    const direction = this.conference?.get('direction');
    this.log.debug(`handleOutgoingConferenceStart, ${this.isCalling}, ${direction}${timeStamp()}`);
    if (!isTakeable(phase) || this.isOfAnother(event) || direction !== CALL_DIRECTIONS.OUTGOING) return;
    this.soundManager.stopRingtone();
    this.openAnswered(phase);
  }

  private openAnswered(phase: Ringing | Answered): void {
    if (phase.name === 'ringing') this.markAnswered(phase.conference, phase.request);
    if (this.phase.name === 'answered') this.phase.isConfirmed = true;
    this.openConferenceView();
  }

  /**
   * Who answers on two devices within one round trip is in the call on that whose answer came last: here the server's word
   * on it is still to come.
   */
  private handleAnswerElsewhere(event?: ConferenceEvent): void {
    const { phase } = this;
    if (phase.name === 'answered' && !phase.isConfirmed && this.isCurrent(event)) phase.isTakenElsewhere = true;
    else this.handleCancelConference(event);
  }

  handleConferenceRecording(event?: RecordingNotice): void {
    // Silently: the window hears the event itself, and with it who records.
    if (!this.isOfAnother(event)) this.conference?.set({ recording: Boolean(event?.status) }, { silent: true });
  }

  // The end of a call

  handleCancelConference(event?: ConferenceEvent): void {
    const { phase } = this;
    if (phase.name === 'placing' && event?.confId === phase.crossing?.id) phase.crossing = undefined;
    if (this.isCalling && this.isCurrent(event)) this.closeCall();
  }

  handleConferenceExitMine(event?: ConferenceEvent): void {
    // A slow line tells of the farewell when the user is on the way back in already: their answer is behind it.
    if (this.phase.name !== 'answered' && this.isCurrent(event)) this.closeCall(this.conference?.statusWithoutMe());
  }

  /** Also of a call that rings anew because the line was down when the user refused it. */
  handleConferenceReject(event?: ConferenceEvent): void {
    // Who has taken the call here stays in it.
    if (this.isRinging && this.isCurrent(event)) this.leaveRinging();
  }

  handleConferenceAnswerFailed(event?: ConferenceEvent): void {
    const { phase } = this;
    if (!('conference' in phase) || this.isOfAnother(event)) return;
    const isTakenElsewhere = phase.name === 'answered' && phase.isTakenElsewhere;
    if (phase.name === 'ringing') phase.request.close();
    else if (phase.name === 'joined') this.emit('conference_exit');
    else if (!isTakenElsewhere) phase.conference.reject();
    this.closeCall(CONFERENCE_STATE.talking);
    if (!isTakenElsewhere) this.showAnswerFailure();
  }

  handleRoomRemove({ roomID }: CallRoom): void {
    const conference = roomID && this.conferenceCollection.findWhere({ roomID });
    if (!conference) return;
    if (conference === this.conference) {
      // Who deletes the chat of a private call leaves or refuses it. The other one would wait there alone.
      if (!this.isRinging) this.emit('conference_exit');
      else if (conference.isPrivate()) conference.reject();
      this.closeCall(CONFERENCE_STATE.talking);
    }
    conference.destroy();
  }

  handleUserLogout(): void {
    if (this.conferenceView?.isRendered) this.conferenceView.closeConference();
    else if (this.conference && !this.isRinging) this.finishConference(this.conference.attributes);
    if (this.isCalling) this.closeCall();
    for (const conference of [...this.conferenceCollection.models]) conference.destroy();
    this.unheardCalls.forget();
    this.lateFarewells.forget();
    this.resetState();
  }

  // What happens around a call

  async handleUserLogin(): Promise<void> {
    const { phase } = this;
    // Before it leaves by itself: the user may have taken the call on another device meanwhile.
    if (phase.name === 'answered' && this.takeBackAnswer(phase)) phase.isHeldBack = true;
    try {
      await this.conferenceCollection.fetch();
    } catch (failure) {
      this.log.warn('The running conferences are not known', loggable(failure));
      this.releaseAnswer(phase);
      this.catchUpWithCalls();
      return;
    }
    this.catchUpWithAnswer(phase);
    void this.unheardCalls.settle(this.conferenceCollection.models, (call, confId) => this.withdraw(call, confId));
    await this.handleExternalUserLogin();
  }

  /** Which calls run and which have ended, for the lists. */
  private catchUpWithCalls(): void {
    this.conferenceCollection.fetch(UNTIL_ANSWERED).catch(() => {});
  }

  /**
   * An answer that went by while the line was down: the other one waits in the call, this client waits for its token, or
   * the user has taken the call on another device.
   */
  private catchUpWithAnswer(before: CallPhase): void {
    const { phase } = this;
    if (phase !== before || !isTakeable(phase)) return;
    const { id: confId, attributes } = phase.conference;
    const isIncoming = phase.conference.isIncoming();
    if (isIncoming && phase.name === 'answered') {
      void this.answerAgain(phase);
      return;
    }
    const talks = attributes.users?.some(
      ({ id, status }) => status === CONFERENCE_STATE.talking && (id === loginUserManager.getUserId()) === isIncoming,
    );
    if (talks) {
      const answer = isIncoming ? 'CONFERENCE_ANSWER_MINE_ANOTHER' : 'CONFERENCE_ANSWER_PARTICIPANT';
      eventBus.trigger(APP_EVENTS[answer], { confId });
    } else if (!isIncoming) void this.ringUnheard(phase);
  }

  /** Either the answer was lost with the line or its confirmation. The server takes it twice for once. */
  private async answerAgain(phase: Answered): Promise<void> {
    const isOutdated = await this.isDecidedElsewhere(phase);
    if (this.phase !== phase) return;
    if (isOutdated) this.closeCall(CONFERENCE_STATE.talking);
    else if (phase.isHeldBack) this.releaseAnswer(phase);
    else this.emit('conference_answer');
  }

  /** On another device the user talks, or has refused the call or left it since: a late answer would bring it back here. */
  private async isDecidedElsewhere({ conference, statusBefore, isHeldBack }: Answered): Promise<boolean> {
    const status = ownStatusIn(conference.attributes);
    if (status !== conferenceStatus.talking) {
      const hasGone = status === conferenceStatus.rejected || status === conferenceStatus.finished;
      return hasGone && status !== statusBefore;
    }
    if (isHeldBack) return true;
    // This device's own way may still be taken for open if it has been in the call before.
    if (conference.get('participantToken')) return false;
    const entry = await fetchOwnEntry(conference);
    return entry !== undefined && !conference.conferenceParticipants.notConnected.has(entry);
  }

  /** The word that lets a dialled call ring may have been lost with the line, too. */
  private async ringUnheard(phase: CallPhase): Promise<void> {
    const { conference } = this;
    const rings = !conference || (await hasRung(conference).catch(() => true));
    if (!rings && this.phase === phase) this.emit('conference_create');
  }

  private releaseAnswer(phase: CallPhase): void {
    if (this.phase !== phase || phase.name !== 'answered' || !phase.isHeldBack) return;
    phase.isHeldBack = false;
    this.emit('conference_answer');
  }

  handleExternalUserLogin(): Promise<void> {
    return this.guestJoin.run();
  }

  handleJoinCallModal(): Promise<void> {
    return this.handleExternalUserLogin();
  }

  /**
   * The panel of a dialled call would cover the question whether to join a group. One that rings has the host's window, and
   * rings on; an answered one goes on too.
   */
  handleOpenJoinModal(): void {
    if (this.ringingCall && !this.isRinging) this.callRequestView?.close();
  }

  handleChatConferenceUpdate(update?: RoomUpdate): void {
    const conference = update?.roomID && this.conferenceCollection.findWhere({ roomID: update.roomID });
    if (!conference) return;
    const own = update.users?.find(({ id }) => id === loginUserManager.getUserId());
    if (own) conference.set({ userStatus: own.status });
    if (update.usersCount) conference.set({ usersCount: update.usersCount });
  }

  /** A private call has become a group's: here, where its window may still be opening, or on another device. */
  handleConferenceMove(notice: MoveNotice): void {
    const conference = this.conferenceCollection.get(notice.confId as string);
    conference?.set(describeMovedCall(notice, conference));
  }

  private createCollection(): ConferenceCollection {
    return new ConferenceCollection(undefined, { currentCall: () => this.conference });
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
}

/** An answer to a call that is on the way into its window already changes nothing. */
function isTakeable(phase: CallPhase): phase is Ringing | Answered {
  return phase.name === 'ringing' || phase.name === 'answered';
}

export const callManager = new CallManager();

export const callServices: ServiceSet = { register: (services) => services.set('call.manager', callManager) };
