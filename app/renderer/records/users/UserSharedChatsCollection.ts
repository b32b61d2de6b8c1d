import Backbone from 'backbone';
import { safePath } from '../../connection/rest';
import { Model } from '../../core/mvc';
import { PagedCollection } from '../living';

interface SharedChat {
  _id?: string;
  roomID?: string;
  name?: string;
  /** A path below the server's avatar address. */
  avatar?: string;
  isReadOnly?: number | boolean;
}

@Model({ idAttribute: '_id' })
export class SharedChatModel extends Backbone.Model<SharedChat> {}

/** The rooms in which both the signed-in user and another one are members. */
export class UserSharedChatsCollection extends PagedCollection<SharedChatModel> {
  override model = SharedChatModel;
  readonly userId: string;

  constructor(chats: SharedChat[] | null, { userId }: { userId: string }) {
    super();
    this.size = 20;
    this.userId = userId;
    if (chats) this.reset(chats, { silent: true });
  }

  override url = (): string =>
    `${this.apiRoot}${safePath`/user/sharedMedia/${this.userId}/chatlist`}?size=${this.size}&page=${this.page}`;
}
