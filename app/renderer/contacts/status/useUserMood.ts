import { USER_STATUS } from '../../components/kit/basics';
import type { UserPresence } from '../../core/helpers';

/** The kind of dot on a person's avatar, if any. */
export function useUserMood(user: UserPresence): USER_STATUS | undefined {
  if (user.doNotDisturb || (user.showCallStatus && user.inCall)) return USER_STATUS.DND;
  if (user.mood?.type) return USER_STATUS.CUSTOM;
  return user.onlineStatus ? USER_STATUS.ONLINE : undefined;
}
