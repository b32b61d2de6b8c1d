import type Backbone from 'backbone';
import { BaseModel } from '../../connection/rest';
import { Model } from '../../core/mvc';
import { changedUserFields, livingUsers, type UserFollower } from './livingUsers';
import type { InCallEvent, PresenceEvent, UserAttributes, UserChangedEvent } from './records';

/** Follows its user's presence and profile from the moment it is made until it is released. */
@Model({ idAttribute: '_id', defaults: { isShow: true } })
export class PersonModel extends BaseModel<UserAttributes> implements UserFollower {
  constructor(attributes?: UserAttributes, options?: { parse?: boolean; collection?: Backbone.Collection }) {
    super(attributes, options);
    this.revive();
    this.on('changeId', () => livingUsers.has(this) && this.revive());
  }

  handleUserStatusChange({ userId, status, lastSeen }: PresenceEvent): void {
    if (userId === this.id) this.set({ onlineStatus: status, lastSeen });
  }

  handleUserInCallStatusChange({ userId, inCall }: InCallEvent): void {
    if (userId === this.id) this.set({ inCall });
  }

  handleUserDataChange(event: UserChangedEvent): void {
    if (event._id === this.id) this.set(changedUserFields(event));
  }

  getUserStatus(): number | undefined {
    return this.get('status');
  }

  setUserStatus(status: number): void {
    this.set({ status });
  }

  /** Only takes the record out of its lists: no screen deletes a person on the server. */
  override destroy(options?: Backbone.ModelDestroyOptions): false {
    this.trigger('destroy', this, this.collection, options);
    this.release();
    return false;
  }

  revive(): void {
    livingUsers.file(this, this.id);
  }

  release(): void {
    livingUsers.drop(this);
    this.stopListening();
  }
}
