/*
 * Describes one request to join a room as a Backbone model known by its `_id`, and the shape of
 * the socket events about such requests. A tick on a row fires `change:selected`, from which
 * `AccessRequestsCollection` keeps its own record of the selection.
 */
import Backbone from 'backbone';
import type { AvatarRecord } from '../../../connection/session';
import { Model } from '../../../core/mvc';

export interface AccessRequest {
  _id?: string;
  user?: { name?: string; login?: string; avatar?: AvatarRecord };
  selected?: boolean;
  isRendered?: boolean;
}

/** What the server says when requests to join a room were made, withdrawn or answered. */
export interface AccessRequestEvent extends Pick<AccessRequest, 'user'> {
  roomID?: string;
  joinRequestId?: string;
  joinRequestIds?: string[];
  countInRoom?: number;
}

@Model({ idAttribute: '_id', defaults: { selected: false, isRendered: false } })
export class AccessRequestModel extends Backbone.Model<AccessRequest> {
  isSelected(): boolean {
    return Boolean(this.get('selected'));
  }

  toggleSelection(selected: boolean): void {
    // Setting the value it already has fires no `change:selected`, so a repeated tick leaves the
    // collection's record alone.
    this.set({ selected });
  }
}
