import { loginUserManager } from '../../connection/session';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { checkStatusAdmin, compareAvailabilityFeatures } from '../../core/helpers';
import { localStorageManager } from '../../core/storage';
import type { LeaveVariant } from '../../groups';
import type { AnyChat } from '../../records/chats';
import { RoomService, type RoomUsersCollection, type StandingInRoom } from '../../records/rooms';

const HTTP_UNAUTHORIZED = 401;

interface Standing {
  isSoleAdmin?: boolean;
  isSoleInsider?: boolean;
}

function askServer(chat: AnyChat, userId: string): Promise<Standing | undefined> {
  const roomID = chat.get('room')?._id ?? chat.get('chatId') ?? '';
  return new Promise((resolve) => {
    const accept = ({ isAdmin, adminCount, internalUsersCount }: StandingInRoom = {}) =>
      resolve({ isSoleAdmin: Boolean(isAdmin) && adminCount === 1, isSoleInsider: internalUsersCount === 1 });
    RoomService.getUserInfoInChat({ roomID, userId }, accept).catch(({ status }) =>
      resolve(status === HTTP_UNAUTHORIZED ? undefined : {}),
    );
  });
}

/** All of them, because a list that is still loading would make a group look deserted, and offer to delete it. */
async function loadMembers(chat: AnyChat): Promise<RoomUsersCollection | undefined> {
  const members = chat.getChatUsers();
  if (!members.isFetching && members.length >= (chat.getUsersCount() ?? 0)) return members;
  return new Promise((resolve) => members.fetchAll({ success: resolve, error: () => resolve(undefined) }));
}

async function askMembers(chat: AnyChat, userId: string): Promise<Standing> {
  const members = await loadMembers(chat);
  if (!members) return {};
  const others = members.filter((member) => member.id !== userId);
  return {
    isSoleAdmin: chat.hasAdmin() && !others.some((member) => checkStatusAdmin(member.get('status'))),
    isSoleInsider: !others.some((member) => member.get('type') === USER_TYPES.DEFAULT),
  };
}

/**
 * How the leave dialog opens, so that no group is left without an admin. Nothing, when the session has ended; and for one that
 * is open already, when nobody can say.
 */
export async function leaveVariant(chat: AnyChat, isOpen = false): Promise<LeaveVariant | undefined> {
  const userId = loginUserManager.getUserId() ?? '';
  const canAsk = compareAvailabilityFeatures(MIN_SERVER_VERSION.USER_INFO_IN_CHAT);
  const standing = await (canAsk ? askServer(chat, userId) : askMembers(chat, userId));
  if (!standing || (isOpen && standing.isSoleAdmin === undefined)) return undefined;
  if (!standing.isSoleAdmin) return 'renderUsual';
  if (standing.isSoleInsider) return 'renderDeleteRoom';
  return localStorageManager.get(`skip_warnings_leave-group-${userId}`) === 'true' ? 'renderSelectAdmin' : 'render';
}
