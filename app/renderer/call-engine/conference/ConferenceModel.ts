/*
 * Keeps the state of one call: its status, a duration that ticks while it is talking, the members
 * present in the media session and the roster of everybody who belongs to it. Media events enter
 * through handlers that find the member by its media-service id, change it and pass the news on
 * over the app channel and the event bus. Server events mostly write to the roster, and for raised
 * hands to the members as well. Initialization files the record under its id and makes it answer
 * under its room. destroy() undoes both, stops the timer and releases the roster, so it has to end
 * every record.
 */
import type Backbone from 'backbone';
import { BaseModel } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { appStateManager, serverTime } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import {
  CALL_DIRECTIONS,
  CALL_MEDIA_TYPES,
  CHAT_TYPES,
  CONFERENCE_STATE,
  CONFERENCE_TYPES,
  callFailedUserReject,
  DEMONSTRATION_ACTION_STATE,
} from '../../core/consts';
import { checkStatusAdmin, checkStatusSpeaker, getChatIdFromRoomID } from '../../core/helpers';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { Model } from '../../core/mvc';
import { getCallManager, runningMs } from '../../records/calls';
import type { Me, Participant } from '../library';
import type { ConferenceMemberModel } from './ConferenceMemberModel';
import { ConferenceMembersCollection } from './ConferenceMembersCollection';
import { ConferenceParticipantsModel } from './ConferenceParticipantsModel';
import { type ConferenceEvent, type ConferenceFollower, livingConferences } from './livingConferences';
import type { ConferenceAttributes, ConferenceUser } from './records';

/**
 * Each tick computes the duration afresh instead of adding a second to a counter, so late ticks do
 * not add up.
 */
const TICK_MS = 1000;

/**
 * The member is found by `veskoUserId`, or by `docSharingId` when that is missing; `userId` plays
 * no part in it here.
 */
interface DocumentSharing {
  veskoUserId?: string;
  userId?: string;
  docSharingId?: string | null;
  nerloDocument?: unknown;
  mode?: string | null;
}

/**
 * One call, as the messaging server and the call manager see it. Its members are those of the media session, its
 * roster is everybody who belongs to the call. Server events reach it by its id.
 */
@Model({ idAttribute: '_id', urlRoot: '/conference' })
export class ConferenceModel extends BaseModel<ConferenceAttributes> implements ConferenceFollower {
  /**
   * Declared without being emitted, like the fields below: Backbone's constructor calls
   * initialize(), and a real field would be set up after that and could overwrite what it has
   * stored.
   */
  declare id: string;
  /** The key under which "conference-channel" answers with this record. */
  declare roomID?: string;
  /**
   * Copied from the attributes at the start and again when the room changes. elapsed() puts this
   * copy over the attribute, so setting `created` alone does not reach the duration.
   */
  declare created?: number;
  declare conferenceParticipants: ConferenceParticipantsModel;
  declare members: ConferenceMembersCollection;
  declare durationTimerInterval?: ReturnType<typeof setInterval>;

  /**
   * The roster and the members are built before the record is filed and answers under its room, so
   * whoever finds it there can use them at once. The status handler is called by hand at the end
   * because a status given to the constructor raises no change event, and a call that begins as
   * talking would not tick.
   */
  override initialize(): void {
    const { roomID, created, callType, veskoConfId } = this.attributes;
    Object.assign(this, { roomID, created });
    this.conferenceParticipants = new ConferenceParticipantsModel({ _id: this.id as string, roomID, callType });
    this.members = new ConferenceMembersCollection(undefined, { confId: this.id as string });
    log.debug(`New conference initialization, veskoConfId: ${veskoConfId}`);
    this.listenTo(this.conferenceParticipants, 'sync', this.showOwnMedia);
    livingConferences.file(this, this.id);
    this.answerUnderRoom();
    this.on('change:roomID', this.onRoomIdChange, this);
    this.on('change:status', this.onConferenceStatusChange, this);
    this.onConferenceStatusChange();
  }

  get soundManager() {
    return injector.get('sound.manager');
  }

  /** On the media service. */
  get mediaAddress(): string {
    const { veskoUrl, veskoApplicationId } = appStateManager.getVeskoConfig();
    return `${veskoUrl}/${veskoApplicationId}/${this.get('veskoConfId')}`;
  }

  /** The room of the call that the user is in, whichever that is. */
  getActiveCallRoomId(): string | null {
    return getCallManager().getActiveCallRoomId();
  }

  /**
   * Takes an answer wrapped in `data` as well as a bare record. The start, the media address and
   * the direction come from the user's own entry in `users`. A `callStarted` already held wins:
   * with 400 held and 500 in the answer, 400 stays, so reading again does not move the start.
   */
  override parse(answer: unknown): ConferenceAttributes {
    const entry = ((answer as { data?: ConferenceAttributes }).data ?? answer) as ConferenceAttributes;
    const own: Partial<ConferenceUser> = entry.users?.find(({ id }) => id === loginUserManager.getUserId()) ?? {};
    const { typeUnion, targetId } = entry;
    // What stands after `...entry` replaces what the server sent: the status becomes talking
    // whatever the entry says, and `veskoConfId` and `direction` become undefined when the user
    // has no entry of his own.
    return {
      ...entry,
      // A private call may have become a group's while the socket was down.
      ...(typeUnion === CHAT_TYPES.ROOM && targetId && { targetID: targetId }),
      status: CONFERENCE_STATE.talking,
      callStarted: this.attributes?.callStarted ?? own.started ?? own.start,
      veskoConfId: own.veskoConfId,
      direction: own.typeDirection,
    };
  }

  isIncoming(): boolean {
    return this.get('direction') === CALL_DIRECTIONS.INCOMING;
  }

  /**
   * Goes by the kind of chat, not by the number of people, so a private call that a third person
   * has joined still counts. `isBetweenTwo` tells those apart.
   */
  isPrivate(): boolean {
    const { typeUnion } = this.attributes;
    return typeUnion === CHAT_TYPES.PRIVATE || typeUnion === CHAT_TYPES.PHONE;
  }

  /** Whoever is in the media session counts: the record may not know yet that somebody was added. */
  get isBetweenTwo(): boolean {
    // The user's own member counts too, so none, one or two members pass and a third ends it.
    return this.isPrivate() && this.members.length <= 2;
  }

  /**
   * A private call with three or more in the session is named after the others: the user, Ann and
   * Bob give "Ann, Bob".
   */
  get shownName(): string {
    if (!this.isPrivate() || this.isBetweenTwo) return this.get('name') ?? '';
    return this.members.models.flatMap((member) => (member.isMe() ? [] : [member.shownName])).join(', ');
  }

  /** Of everybody who belongs to the call. */
  get peopleCount(): number {
    // `usersCount` may be missing or behind the media session, so the larger number wins: 2 with
    // three members gives 3, 5 with three members gives 5.
    return Math.max(this.get('usersCount') ?? 0, this.members.length);
  }

  isConferenceCall(): boolean {
    return this.get('callType') === CONFERENCE_TYPES.CONFERENCE;
  }

  /** One with an outside number has none that could be opened, whoever has dialled. */
  get hasChat(): boolean {
    const { isExternal, isExternalTelephony } = this.attributes;
    return !isExternal && !isExternalTelephony;
  }

  /** The user may only watch and listen. */
  isCurrentUserAttendees(): boolean {
    const { userStatus, isTempSpeaker } = this.attributes;
    // Outside a conference call this is false whatever the role. Inside one, being an admin, a
    // speaker or a temporary speaker is each enough to lift the limit.
    return (
      this.isConferenceCall() && !checkStatusAdmin(userStatus) && !checkStatusSpeaker(userStatus) && !isTempSpeaker
    );
  }

  /** In milliseconds: a time whose UTC clock reads the hours, minutes and seconds since the beginning. */
  duration(): number | null {
    // Null rather than 0 when the call is not talking: the tick checks for it and then sends
    // nothing.
    return this.get('status') === CONFERENCE_STATE.talking ? this.elapsed() : null;
  }

  /**
   * Both durations come from elapsed(), but `callDuration` is null unless the call is talking and
   * `created` is known, while `conferenceDuration` is there in every status.
   */
  override toJSON(): ConferenceAttributes & { conferenceDuration: number; callDuration: number | null } {
    return {
      ...super.toJSON(),
      conferenceDuration: this.elapsed(),
      callDuration: this.created ? this.duration() : null,
    };
  }

  /**
   * Only an incoming call is switched to audio; an outgoing one keeps its `typeMedia`. The status
   * is left alone here.
   */
  answer(): void {
    if (this.isIncoming()) this.set({ typeMedia: CALL_MEDIA_TYPES.AUDIO });
    this.emit('conference_answer');
  }

  /**
   * The status changes without waiting for the server, which also stops the tick through
   * "change:status".
   */
  cancel(): void {
    this.emit('conference_cancel');
    this.set({ status: CONFERENCE_STATE.finishing });
  }

  /**
   * The status stays as it is. The server is told the kind of rejection, and listeners on the
   * record get an event of the same name without it.
   */
  reject(): void {
    this.emit('conference_reject', { rejectType: callFailedUserReject });
    this.trigger('conference_reject');
  }

  /**
   * The id is stored before the member is added, so that listeners to the addition find it.
   * handleTempSpeakerToggle() later recognises the user by it.
   */
  onMeJoined(me: Me): void {
    this.set({ myVeskoUserId: me.getId() });
    this.members.setNewMember(me.getId(), me, true);
    log.debug(`Handle me ${me.getId()} join to the conference`);
  }

  onParticipantJoined(participant: Participant): void {
    const id = participant.getId();
    // Somebody announced twice keeps the first member, with its start time and its selection.
    if (!this.members.get(id)) this.members.setNewMember(id, participant);
    log.debug(`Handle participant ${id} join to the conference`);
  }

  /**
   * Takes the participant out of the session only. The roster entry is not touched here, since
   * somebody who has left may still belong to the call.
   */
  onParticipantDisconnected(participant: Participant): void {
    this.members.remove(participant.getId());
    log.debug(`Conference participant ${participant.getId()} disconnected `);
  }

  /**
   * The argument serves for its id alone: what is announced is read from the participant stored in
   * the member.
   */
  onParticipantMediaChanged(participant: Participant): void {
    const id = participant.getId();
    const member = this.members.get(id);
    if (!member) {
      log.warn(
        `Conference participant's ${id} media was changed, but there is no member\nwith such veskoUserId, so it wouldn't be handled`,
      );
      return;
    }
    this.announceMedia(member, 'primary');
    log.debug(`Handle participant media change event, participant: ${id}`);
  }

  onParticipantSecondaryMediaChanged(participant: Participant): void {
    const id = participant.getId();
    const member = this.members.get(id);
    if (!member) {
      log.warn(
        `Conference participant's ${id} secondary media was changed, but there is \nno member with such veskoUserId, so it wouldn't be handled`,
      );
      return;
    }
    this.announceMedia(member, 'secondary');
    log.debug(`Handle participant ${id} media change event`);
  }

  /**
   * Flags become 1 or 0, and a member without a participant reads as 0 throughout.
   */
  getParticipantMediaState(member: ConferenceMemberModel) {
    const participant = member.get('participant');
    return {
      veskoUserId: member.id as string,
      media: {
        audio: Number(participant?.isStreamingAudio() ?? 0),
        video: Number(participant?.isStreamingVideo() ?? 0),
      },
      secondaryMedia: {
        audio: Number(participant?.isStreamingSecondaryAudio() ?? 0),
        video: Number(participant?.isStreamingSecondaryVideo() ?? 0),
      },
    };
  }

  onParticipantDocumentSharingChange(state: string, sharing: DocumentSharing): void {
    const { veskoUserId, docSharingId, nerloDocument, mode } = sharing;
    const member = veskoUserId ? this.members.get(veskoUserId) : this.members.findWhere({ docSharingId });
    if (!member) {
      log.warn(
        `Conference participant's document sharing was changed, but there is no member\nwith such docSharingId ${docSharingId} , so it wouldn't be handled`,
      );
      return;
    }
    // Any state but OPEN clears the id, while the document and the mode are taken as sent. The
    // choice of a stream is dropped in both cases, so one made before the change does not outlast
    // it.
    member.set({
      docSharingId: state === DEMONSTRATION_ACTION_STATE.OPEN ? docSharingId : null,
      nerloDocument,
      mode,
      activeMediaStream: undefined,
      selectedActiveMediaStream: undefined,
    });
    // Comes after the set, so that listeners read the new id from the member.
    channel('app-channel').trigger(APP_EVENTS.CONFERENCE_PARTICIPANT_DEMONSTRATION_ID_CHANGE, member, true);
    log.debug(`Handle participant document sharing change event, docSharingId: ${docSharingId}`);
  }

  /**
   * An unknown member is passed over. A choice without a stream clears the earlier one.
   */
  onParticipantActiveMediaChange(choice: { veskoUserId: string; selectedActiveMediaStream?: number | null }): void {
    this.members.get(choice.veskoUserId)?.set({ selectedActiveMediaStream: choice.selectedActiveMediaStream });
  }

  /**
   * The roster needs this to decide whether somebody who joins is worth a request.
   */
  onInfoPanelStateChanged(isOpen: boolean): void {
    this.conferenceParticipants.onInfoPanelStateChanged(isOpen);
  }

  handleConferenceEnd(): void {
    const { roomID } = this;
    const chatId = getChatIdFromRoomID(roomID, loginUserManager.getUserId()) ?? '';
    const isElsewhere = this.getActiveCallRoomId() !== roomID;
    // Silent only if both hold: the chat is muted and the user's active call is in another room. A
    // muted chat still sounds when the user is in its call.
    if (!(loginUserManager.isChatMuted(chatId) && isElsewhere)) this.soundManager.startFinishCall();
    log.debug(`conference ${this.id} destroying`);
    this.destroy();
  }

  /** Once the user has left: a group talks on, a call of two is over, and the server is about to say so. */
  statusWithoutMe(): number {
    return this.isPrivate() ? CONFERENCE_STATE.finishing : CONFERENCE_STATE.talking;
  }

  /**
   * The record lives on, still filed and answering; only the session's members go. A group stays
   * talking and keeps ticking, whereas a private call goes to finishing, which stops the tick.
   */
  handleConferenceExit(): void {
    this.set({ status: this.statusWithoutMe(), isTempSpeaker: false });
    this.members.reset();
  }

  /**
   * Unlike the exit, this makes even a private call talking and leaves `isTempSpeaker` alone.
   */
  handleConferenceWaiting(): void {
    this.set({ status: CONFERENCE_STATE.talking });
    this.members.reset();
  }

  handleConferenceParticipantAnswer(): void {
    const { status, callStarted } = this.attributes;
    // A second person who answers must not restart the count. In any other status the start is set
    // anew.
    if (status === CONFERENCE_STATE.talking && callStarted) return;
    this.set({ callStarted: serverTime.now(), status: CONFERENCE_STATE.talking });
  }

  handleTempSpeakerToggle({ conferenceId, userId, veskoUserId }: ConferenceEvent, change: 'set' | 'unset'): void {
    if (conferenceId !== this.id) return;
    // Either id is enough. `veskoUserId` is tested for being there first, because before the user
    // has joined a missing one would equal the missing `myVeskoUserId`.
    const isMe = userId === loginUserManager.getUserId() || (veskoUserId && veskoUserId === this.get('myVeskoUserId'));
    if (isMe) this.set({ isTempSpeaker: change === 'set' });
    this.conferenceParticipants.getUserByVeskoId(veskoUserId)?.handleTempSpeakerChange(change === 'set');
    this.conferenceParticipants.readAfterEvent();
  }

  /**
   * Called without a time, it lowers the hand. The roster entry and the session's member keep the
   * hand separately, so both are told.
   */
  handleHandToggle({ veskoUserId = '', userId }: ConferenceEvent, handRaisedAt: number | null = null): void {
    const entry = this.conferenceParticipants.getUserByVeskoId(veskoUserId);
    if (handRaisedAt) entry?.handleHandRaised(handRaisedAt);
    else entry?.handleHandLowered();
    this.conferenceParticipants.readAfterEvent();
    // setNewMember() stores no `userId`, so the second search can succeed only once
    // setMemberInfo() or the like has filled it.
    const member = this.members.get(veskoUserId) ?? (userId ? this.members.findWhere({ userId }) : undefined);
    member?.set({ handRaisedAt });
  }

  handleAllHandsLowered(): void {
    for (const entry of this.conferenceParticipants.getAllParticipants()) entry.handleHandLowered();
    for (const member of this.members.models) member.set({ handRaisedAt: null });
    this.conferenceParticipants.readAfterEvent();
  }

  /**
   * As the roster lists them: which went up or down while the socket was down, no event tells. One that has changed since
   * the roster was asked for, when the hands were as in `before`, is newer than the answer.
   */
  takeListedHands(before: Map<ConferenceMemberModel, unknown>): void {
    for (const member of this.members.models) {
      const handRaisedAt = this.conferenceParticipants.getUserByVeskoId(member.id as string)?.get('handRaisedAt');
      // Suppose `before` has 100 and the roster lists null: a member still at 100 becomes null,
      // one that an event has meanwhile set to 200 keeps it. An entry that says nothing of the
      // hand changes nothing.
      if (handRaisedAt !== undefined && member.get('handRaisedAt') === before.get(member)) member.set({ handRaisedAt });
    }
  }

  handleSystemConnection(state: number): void {
    this.conferenceParticipants.handleSystemConnection(state);
  }

  onConferenceStatusChange(): void {
    if (this.get('status') === CONFERENCE_STATE.talking) this.handleConferenceDurationChange();
    else this.stopTicking();
  }

  /**
   * The old key has to be given up while `this.roomID` still holds it; after the assignment it
   * could no longer be built. The roster has its own copy of the room, so it is handed on.
   */
  onRoomIdChange(): void {
    this.stopAnswering();
    Object.assign(this, { roomID: this.get('roomID'), created: this.get('created') });
    this.conferenceParticipants.roomID = this.roomID;
    this.answerUnderRoom();
    this.onConferenceStatusChange();
  }

  /**
   * Runs again after a change of room and on each return to talking. Without clearing first, two
   * timers would tick and only the later one could still be stopped.
   */
  handleConferenceDurationChange(): void {
    this.stopTicking();
    this.durationTimerInterval = setInterval(() => {
      const duration = this.duration();
      if (duration !== null) channel('conference-channel').trigger(`${this.roomID}:conference:duration`, duration);
    }, TICK_MS);
  }

  /** Ends the record on this side alone: the server is told nothing. */
  override destroy(options?: Backbone.ModelDestroyOptions): false {
    // The record leaves the registry and the channel before "destroy" is raised, so listeners
    // cannot find it there again.
    livingConferences.drop(this);
    this.stopAnswering();
    this.stopTicking();
    this.stopListening();
    this.set({ active: false });
    // This event is what makes a Backbone collection drop the record. The members are emptied
    // afterwards, so listeners can still read who was there.
    this.trigger('destroy', this, this.collection, options);
    this.members.reset();
    this.conferenceParticipants.release();
    return false;
  }

  private emit(name: string, fields: object = {}): void {
    injector.get('socket.io.manager').emit(name, { confId: this.id, ...fields });
  }

  /** What the user sends is known here first. The answer may tell what was sent before. */
  private showOwnMedia(): void {
    const me = this.members.findWhere({ me: true })?.get('participant');
    if (me) this.conferenceParticipants.onParticipantMediaChanged(me);
  }

  private announceMedia(member: ConferenceMemberModel, which: 'primary' | 'secondary'): void {
    // The member's own event goes first: its listener ends a swap of pictures when one of the two
    // is gone, and only then do the channel and the bus hear of the change.
    member.trigger(`change:media:${which}`, member);
    channel('app-channel').trigger(APP_EVENTS.CONFERENCE_PARTICIPANT_MEDIA_CHANGE, member, true);
    eventBus.trigger(MVC_GLOBAL_EVENT.CONFERENCE_PARTICIPANT_MEDIA_CHANGE_ONLY, this.getParticipantMediaState(member));
  }

  private elapsed(): number {
    return runningMs({ ...this.attributes, created: this.created });
  }

  private answerUnderRoom(): void {
    // A call without a room is not offered until "change:roomID" brings one.
    if (this.roomID) channel('conference-channel').reply(`${this.roomID}:conference:model`, this);
  }

  /** Only for itself: the room may have a new call already. */
  private stopAnswering(): void {
    channel('conference-channel').stopReplying(`${this.roomID}:conference:model`, this);
  }

  private stopTicking(): void {
    // Harmless without a running timer, since clearing an undefined or spent handle does nothing.
    clearInterval(this.durationTimerInterval);
  }
}
