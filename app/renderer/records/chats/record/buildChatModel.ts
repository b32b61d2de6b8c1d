import { CHAT_TYPES } from '../../../core/consts';
import { getRandomString } from '../../../core/helpers';
import { privateRoomIdWith } from '../../users';
import type { ChatAttributes, ChatUser, Flag } from './attributes';
import { ChatModel } from './ChatModel';

/** The private chat with a user, as far as the user's own record tells. */
export function privateChatWith(user: ChatUser): ChatAttributes {
  return {
    _id: getRandomString(),
    chatId: user._id,
    chatType: CHAT_TYPES.PRIVATE,
    roomID: privateRoomIdWith(user),
    isMuted: user.isMuted as Flag | undefined,
    user,
  };
}

/** A new record of the private chat with the user of this model, marked as open. The caller releases it. */
export function buildChatModel(user: { attributes: object }): ChatModel {
  return new ChatModel({ ...privateChatWith(user.attributes as ChatUser), isActive: true });
}
