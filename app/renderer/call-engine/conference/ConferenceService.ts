import { BaseApiService, type DataCallback, type ErrorCallback, safePath } from '../../connection/rest';
import { CONFERENCE_TYPES } from '../../core/consts';
import type { UserFields } from '../../records/users';
import type { ConferenceAttributes } from './records';

export interface CreatedConference {
  confId: string;
  confInfo: ConferenceAttributes;
  /** The user's role bits in the room. */
  userStatus?: number;
  participantToken?: string;
  targetUser?: UserFields;
  /** The target has a running call: whoever asked is to join that one. */
  availableConfExist?: boolean;
}

/** What the server tells of a participant of the media session. */
export interface ParticipantInfo extends UserFields {
  veskoUserId?: string;
  userId?: string;
  userStatus?: number;
  /** The role bits in the call's room. */
  roomStatus?: number;
  handRaisedAt?: number | null;
}

interface WhomToRing {
  selectedParticipants?: string[] | null;
  excludedParticipants?: string[] | null;
}

class ConferenceApiService extends BaseApiService {
  createConference(
    type: number,
    target: string,
    callType: string | null | undefined,
    selectedParticipants: WhomToRing['selectedParticipants'],
    excludedParticipants: WhomToRing['excludedParticipants'],
    success?: DataCallback<CreatedConference>,
    error?: ErrorCallback,
  ) {
    const body = {
      type,
      target,
      callType: callType || CONFERENCE_TYPES.REGULAR,
      ...(selectedParticipants?.length && { selectedParticipants }),
      ...(excludedParticipants?.length && { excludedParticipants }),
    };
    return this.postRequest('/conference', body, success, error);
  }

  /** The conference is named by its id on the media service. */
  getParticipantsInfo(
    veskoConfId: string,
    participantIds: string | string[],
    success?: DataCallback<ParticipantInfo | ParticipantInfo[]>,
    error?: ErrorCallback,
  ) {
    const ids = [participantIds].flat().map(encodeURIComponent).join(',');
    return this.getRequest(`${safePath`/conference/${veskoConfId}`}/participants/info/?id=${ids}`, success, error);
  }

  getConference(conferenceId: string, success?: DataCallback<ConferenceAttributes>, error?: ErrorCallback) {
    return this.getRequest(safePath`/conference/${conferenceId}`, success, error);
  }

  getHistoryEntry(conferenceId: string) {
    return this.getRequest(safePath`/user/conference/${conferenceId}`);
  }

  getHandRaisingCount(conferenceId: string, success?: DataCallback<{ count: number }>, error?: ErrorCallback) {
    return this.getRequest(safePath`/conference/${conferenceId}/handRaising/count`, success, error);
  }
}

export const ConferenceService = new ConferenceApiService();
