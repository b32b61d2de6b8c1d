import type Backbone from 'backbone';
import { loginUserManager, withSoundTexts } from '../../connection/session';
import { formPrivateRoomID } from '../../core/helpers';
import { Model } from '../../core/mvc';
import { PersonModel } from './PersonModel';
import type { UserAttributes, UserFields } from './records';

interface UserOptions {
  roomID?: string;
  parse?: boolean;
  collection?: Backbone.Collection;
}

/** The id of the private chat between the signed-in user and this one. */
export function privateRoomIdWith({ _id = '', created = 0 }: Pick<UserFields, '_id' | 'created'>): string {
  const me = loginUserManager.getUser();
  return formPrivateRoomID({ _id: me.get('_id') ?? '', created: me.get('created') ?? 0 }, { _id, created });
}

/** A user in a list, with whom a private chat can be opened. */
@Model({ defaults: { isActive: false, isShow: true } })
export class UserModel extends PersonModel {
  declare roomID: string;

  constructor(attributes?: UserAttributes, options?: UserOptions) {
    super(attributes, options);
    this.roomID ??= options?.roomID ?? '';
  }

  override parse(user: UserFields): UserAttributes {
    this.roomID = privateRoomIdWith(user);
    return { ...withSoundTexts(user), isActive: false, isShow: true, roomID: this.roomID };
  }

  onVisible(): void {
    this.set({ isShow: !this.get('isShow') });
  }

  isReadOnlyChat(): boolean {
    return false;
  }
}
