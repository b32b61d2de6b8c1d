/*
 * Turns operations on a room into HTTP requests, for which the module exports one shared instance.
 * Ids that go into a path pass through `safePath`, and the caller's callbacks are handed on to the
 * base class, whose request is returned. `getUndreadMentionMessages` differs: it takes no
 * callbacks and gives a promise of the data.
 */
import { BaseApiService, type DataCallback, type ErrorCallback, type Outcome, safePath } from '../../connection/rest';
import { httpType } from '../../core/consts';
import type { MemberChanges, RoomRecord, RoomSummary, StandingInRoom } from './records';

type RoomAnswer = { room?: RoomRecord };

class RoomApiService extends BaseApiService {
  /**
   * Sends the id in the body to a fixed path, whereas `leaveGroupChat` names the room in the path
   * and can name new administrators.
   */
  leave(roomId: string, ...outcome: Outcome) {
    return this.postRequest('/room/leave/', { roomId }, ...outcome);
  }

  getInfo(linkId: string, ...outcome: Outcome<RoomSummary>) {
    return this.getRequest(safePath`/room/info/${linkId}`, ...outcome);
  }

  /** Without a file the room's picture is removed. */
  avatar(
    roomId: string,
    file: Blob | null | undefined,
    success?: DataCallback<RoomAnswer>,
    error?: ErrorCallback,
    onProgress?: (fractionSent: number) => void,
  ) {
    const form = new FormData();
    // An empty Blob stands in for a missing file, so the form has its `file` field either way.
    form.append('file', file || new Blob());
    const path = safePath`/room/${roomId}/avatar`;
    return this.postFormDataRequest(path, form, success, error, onProgress, undefined, httpType.PUT);
  }

  changeUsers(roomId: string, changes: MemberChanges, ...outcome: Outcome<RoomAnswer>) {
    return this.postRequest(safePath`/room/${roomId}`, changes, ...outcome);
  }

  addUsers({ roomID, users }: { roomID: string; users: unknown[] }, ...outcome: Outcome) {
    return this.postRequest(safePath`/rooms/${roomID}/users`, { users }, ...outcome);
  }

  joinExternalUser(key: string, body: object, ...outcome: Outcome) {
    return this.postRequest(safePath`/rooms/join/${key}`, body, ...outcome);
  }

  leaveGroupChat(roomId: string, successors?: { newAdminIds: string[] } | null, ...outcome: Outcome) {
    // Null and a left-out argument both become undefined, so null is not sent as a body.
    return this.postRequest(safePath`/room/${roomId}/leave`, successors ?? undefined, ...outcome);
  }

  deleteUsers({ roomID, user }: { roomID: string; user: string }, ...outcome: Outcome) {
    return this.deleteRequest(safePath`/rooms/${roomID}/users?id=${user}`, ...outcome);
  }

  deleteRoom(roomId: string, ...outcome: Outcome) {
    return this.deleteRequest(safePath`/room/${roomId}`, ...outcome);
  }

  /** Here `roomID` is the room's own id, without the kind in front. */
  getUserInfoInChat({ roomID, userId }: { roomID: string; userId: string }, ...outcome: Outcome<StandingInRoom>) {
    return this.getRequest(safePath`/room/${roomID}/user/${userId}`, ...outcome);
  }

  getUndreadMentionMessages(roomId: string): Promise<{ list?: { _id?: string; deletedForAll?: unknown }[] }> {
    return new Promise((resolve, reject) => {
      // Success resolves through the callback and failure rejects through `catch`; without the
      // latter, an awaiting caller would hang.
      this.getRequest(safePath`/message/${roomId}/unreadmentions`, resolve).catch(reject);
    });
  }

  requestGroupAccess(roomId: string, ...outcome: Outcome<{ roomID?: string }>) {
    // The undefined holds the body's place; otherwise the first callback would be taken for the
    // body.
    return this.postRequest(safePath`/room/${roomId}/request`, undefined, ...outcome);
  }

  cancelGroupAccessRequest(roomId: string, ...outcome: Outcome) {
    return this.deleteRequest(safePath`/room/${roomId}/request`, ...outcome);
  }
}

export const RoomService = new RoomApiService();
