import { loginUserManager } from '../../connection/session';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { checkStatusAdmin, compareAvailabilityFeatures } from '../../core/helpers';
import { localStorageManager } from '../../core/storage';
import type { ChatModel } from '../../records/chats';
import { RoomService, type StandingInRoom } from '../../records/rooms';

const HTTP_UNAUTHORIZED = 401;

interface Standing {
  isSoleAdmin?: boolean;
  isSoleInsider?: boolean;
}

function askServer(chat: ChatModel, userId: string): Promise<Standing | undefined> {
  const roomID = chat.get('room')?._id ?? chat.get('chatId') ?? '';
  return new Promise((resolve) => {
    const accept = ({ isAdmin, adminCount, internalUsersCount }: StandingInRoom = {}) =>
      resolve({ isSoleAdmin: Boolean(isAdmin) && adminCount === 1, isSoleInsider: internalUsersCount === 1 });
    RoomService.getUserInfoInChat({ roomID, userId }, accept).catch(({ status }) =>
      resolve(status === HTTP_UNAUTHORIZED ? undefined : {}),
    );
  });
}

function askMembers(chat: ChatModel, userId: string): Standing {
  const others = chat.chatUsers?.filter((member) => member.id !== userId) ?? [];
  return {
    isSoleAdmin: chat.hasAdmin() && !others.some((member) => checkStatusAdmin(member.get('status'))),
    isSoleInsider: !others.some((member) => member.get('type') === USER_TYPES.DEFAULT),
  };
}

/** How the leave dialog opens, so that no group is left without an admin. Nothing, when the session has ended. */
export async function leaveVariant(chat: ChatModel) {
  const userId = loginUserManager.getUserId() ?? '';
  const canAsk = compareAvailabilityFeatures(MIN_SERVER_VERSION.USER_INFO_IN_CHAT);
  const standing = canAsk ? await askServer(chat, userId) : askMembers(chat, userId);
  if (!standing) return undefined;
  if (!standing.isSoleAdmin) return 'renderUsual';
  if (standing.isSoleInsider) return 'renderDeleteRoom';
  return localStorageManager.get(`skip_warnings_leave-group-${userId}`) === 'true' ? 'renderSelectAdmin' : 'render';
}
