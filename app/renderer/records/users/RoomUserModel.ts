import { withSoundTexts } from '../../connection/session';
import { PersonModel } from './PersonModel';
import type { UserAttributes, UserFields } from './records';

/** A member of a room, or the other user of a private chat. */
export class RoomUserModel extends PersonModel {
  override parse(member: UserFields): UserAttributes {
    return { ...withSoundTexts(member), isShow: true };
  }
}
