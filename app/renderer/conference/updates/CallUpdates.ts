import { debounce } from 'underscore';
import type { ConferenceEvent, ConferenceModel, ConferenceStateModel, RecordingNotice } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { CHAT_TYPES } from '../../core/consts';
import { getFormattedChatType, type RoomUpdate } from '../../core/helpers';
import type { ChatAttributes } from '../../records/chats';
import { listOfAnswer } from '../../records/living';

const BURST_MS = 100;

interface UpdatedCall {
  readonly model: ConferenceModel;
  readonly state: ConferenceStateModel;
}

/** What the server tells about the running call and its group. */
export class CallUpdates {
  private burst: RoomUpdate = {};
  private readonly applyBurst = debounce(() => {
    const { name, usersCount } = this.burst;
    this.burst = {};
    this.call.model.set({ ...(usersCount !== undefined && { usersCount }), ...(name && { name }) });
  }, BURST_MS);

  constructor(
    private readonly call: UpdatedCall,
    private readonly showRecordingNotice: () => void,
  ) {}

  /** An update may be due still. */
  cancel(): void {
    this.applyBurst.cancel();
    this.burst = {};
  }

  handleConferenceRecording({ confId, status, userId }: RecordingNotice): void {
    const { model, state } = this.call;
    if (confId !== model.id) return;
    state.set({ isRecording: Boolean(status) });
    if (status && userId !== loginUserManager.getUserId()) this.showRecordingNotice();
  }

  /** It began or ended while the socket was down, and the list of the running calls tells of it. */
  handleUnheardRecording(): void {
    const { model, state } = this.call;
    const isRecording = Boolean(model.get('recording'));
    if (isRecording === state.get('isRecording')) return;
    state.set({ isRecording });
    if (isRecording) this.showRecordingNotice();
  }

  /** Of a burst, the last word on each field counts. Other rooms' updates are no part of it. */
  handleChatConferenceUpdate(update: RoomUpdate | undefined): void {
    const { model } = this.call;
    const roomID = getFormattedChatType(CHAT_TYPES.ROOM, String(model.get('targetID')));
    if (model.get('typeUnion') !== CHAT_TYPES.ROOM || update?.roomID !== roomID) return;
    Object.assign(this.burst, update);
    this.applyBurst();
  }

  handleUpdateModel(answer: unknown): void {
    const { model } = this.call;
    const first: ChatAttributes | undefined = listOfAnswer(answer)[0];
    if (!first || first.roomID !== model.get('roomID')) return;
    const own = first.room?.users?.find(({ id }) => id === loginUserManager.getUserId());
    if (own) model.set({ userStatus: own.status });
  }

  handleConferenceParticipantAnswer(answer: ConferenceEvent): void {
    const { model } = this.call;
    const { confId, userId, veskoUserId } = answer;
    if (model.isPrivate() || confId !== model.id || !userId) return;
    model.conferenceParticipants.getUser(userId)?.set({ veskoUserId }, { silent: true });
  }
}
