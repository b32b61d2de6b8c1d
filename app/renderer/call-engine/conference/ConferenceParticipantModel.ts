import type Backbone from 'backbone';
import { BaseModel } from '../../connection/rest';
import { STATE_SETTING } from '../../core/consts';
import { Model } from '../../core/mvc';
import {
  changedUserFields,
  type InCallEvent,
  livingUsers,
  type PresenceEvent,
  type UserChangedEvent,
  type UserFields,
  type UserFollower,
} from '../../records/users';

export interface ConferenceParticipantAttributes extends UserFields {
  /** The participant's id on the media service. */
  veskoUserId?: string;
  confId?: string;
  /** The role bits in the call's room. */
  userStatus?: number;
  /** The server says true or false, the events 1 or 0. */
  isTempSpeaker?: boolean | number;
  /** When the hand was raised. */
  handRaisedAt?: number | null;
  media?: { audio?: boolean | number; video?: boolean | number };
  secondaryMedia?: { audio?: boolean | number; video?: boolean | number };
  screenShared?: boolean | number;
  docSharingId?: string | null;
  /** Was called again a moment ago. */
  isCallRepeated?: boolean;
}

/** Somebody who belongs to a conference. Presence and profile reach the entry by user id, the rest through its roster. */
@Model({ idAttribute: '_id' })
export class ConferenceParticipantModel extends BaseModel<ConferenceParticipantAttributes> implements UserFollower {
  override initialize(): void {
    livingUsers.file(this, this.id);
  }

  handleUserStatusChange({ status, inCall, lastSeen }: PresenceEvent): void {
    this.set({
      ...(status !== undefined && { onlineStatus: status }),
      ...(inCall !== undefined && { inCall }),
      ...(lastSeen !== undefined && { lastSeen }),
    });
  }

  handleUserInCallStatusChange({ inCall }: InCallEvent): void {
    if (inCall !== undefined) this.set({ inCall });
  }

  handleUserDataChange(event: UserChangedEvent): void {
    this.set(changedUserFields(event));
  }

  handleTempSpeakerChange(isTempSpeaker: boolean): void {
    this.set({ isTempSpeaker: isTempSpeaker ? STATE_SETTING.ENABLED : STATE_SETTING.DISABLED });
  }

  handleHandRaised(handRaisedAt: number): void {
    this.set({ handRaisedAt });
  }

  handleHandLowered(): void {
    this.set({ handRaisedAt: null });
  }

  getUserStatus(): number | undefined {
    return this.get('userStatus');
  }

  setUserStatus(userStatus: number): void {
    this.set({ userStatus });
  }

  /** Only takes the entry out of its group: the room's members are changed elsewhere. */
  override destroy(options?: Backbone.ModelDestroyOptions): false {
    this.release();
    this.trigger('destroy', this, this.collection, options);
    return false;
  }

  release(): void {
    livingUsers.drop(this);
    this.stopListening();
  }
}
