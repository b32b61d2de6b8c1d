/*
 * A Backbone user model whose id is _id, set before attributes arrive.
 */
import Backbone from 'backbone';
import type { UserRecord } from './records';

export class CurrentUserModel extends Backbone.Model<UserRecord> {
  override preinitialize(): void {
    this.idAttribute = '_id';
  }
}
