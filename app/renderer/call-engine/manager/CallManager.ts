import { loggable, timeStamp } from '../../connection/logging';
import { OUTDATED, type RequestFailure, wasAborted } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import type { SocketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CALL_DIRECTIONS, CALL_TARGETS, CONFERENCE_STATE, callFailedUserBusy } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { WebLogger } from '../../core/logging';
import type { SoundManager } from '../../core/sounds';
import type { CallManagerFace } from '../../records/calls';
import { followConferences } from '../../records/chats';
import { route } from '../../records/living';
import { ConferenceCollection } from '../conference/ConferenceCollection';
import { ConferenceModel } from '../conference/ConferenceModel';
import { ConferenceService } from '../conference/ConferenceService';
import { ConferenceStateModel } from '../conference/ConferenceStateModel';
import { followConferenceEvents } from '../conference/followConferenceEvents';
import type { ConferenceEvent } from '../conference/livingConferences';
import { describeMovedCall, type MoveNotice } from '../conference/movedCall';
import type { ConferenceAttributes } from '../conference/records';
import { VeskoSDK } from '../library';
import { callFailureTexts } from './callFailureTexts';
import { GuestJoin } from './GuestJoin';
import { type CompleteWish, dialledConference, isCompleteWish, type OutgoingCall } from './outgoingCall';
import { type CallNotifier, type Room, ShownCall } from './ShownCall';

interface RoomUpdate extends Room {
  users?: { id: string; status?: number }[];
  usersCount?: number;
}

/**
 * The one place that turns wishes and server events into calls: idle, being placed, dialled or ringing (with a call
 * request), or answered (with the window).
 */
export class CallManager extends ShownCall implements CallManagerFace {
  declare conferenceCollection: ConferenceCollection;
  declare private soundManager: SoundManager;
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
        [APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER]: cancel,
        [APP_EVENTS.CONFERENCE_CANCEL_MINE_ANOTHER]: cancel,
        [APP_EVENTS.CONFERENCE_ANSWER_MINE]: (event) => this.handleIncomingConferenceStart(event),
        [APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT]: (event) => this.handleOutgoingConferenceStart(event),
        [APP_EVENTS.CONFERENCE_ANSWER_FAILED]: () => this.handleConferenceAnswerFailed(),
        [APP_EVENTS.CONFERENCE_EXIT]: () => this.closeCall(),
        [APP_EVENTS.CONFERENCE_EXIT_MINE]: (event) => this.handleConferenceExitMine(event),
        [APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER]: (event) => this.handleConferenceRejectAnother(event),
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

  handleConferenceRecording(event?: ConferenceEvent & { status?: number }): void {
    // Silently: the window hears the event itself, and with it who records.
    if (!this.isOfAnother(event)) this.conference?.set({ recording: Boolean(event?.status) }, { silent: true });
  }

  // The end of a call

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

  /** A private call on another device has become a group's. The window itself moves the call that it shows. */
  handleConferenceMove(notice: MoveNotice): void {
    const conference = this.conferenceCollection.get(notice.confId as string);
    if (conference !== this.conference) conference?.set(describeMovedCall(notice, conference));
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

export const callManager = new CallManager();
