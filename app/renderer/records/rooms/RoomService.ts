import { BaseApiService, type DataCallback, type ErrorCallback, safePath } from '../../connection/rest';

/** The room behind an invitation link. */
export interface RoomSummary {
  _id: string;
  roomID: string;
  name?: string;
  /** Set for a channel. */
  readOnly?: number | boolean;
  /** Null for somebody who is no member. */
  userStatusInRoom?: number | null;
  joinRequest?: { status?: string } | null;
}

class RoomApiService extends BaseApiService {
  getInfo(linkId: string, success?: DataCallback<RoomSummary>, error?: ErrorCallback) {
    return this.getRequest(safePath`/room/info/${linkId}`, success, error);
  }

  requestGroupAccess(chatId: string, success?: DataCallback, error?: ErrorCallback) {
    return this.postRequest(safePath`/room/${chatId}/request`, undefined, success, error);
  }
}

export const RoomService = new RoomApiService();
