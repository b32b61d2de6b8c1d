import { loginUserManager } from '../../../connection/session';
import { TYPING_STATE, TYPING_TIMEOUT } from '../../../core/consts';
import type { TypingNotice } from '../events';
import type { ChatModel } from '../record/ChatModel';

const EXPIRY_MS = 2 * TYPING_TIMEOUT * 1000;

/** An entry goes with its user's "stop", or by itself when none comes. */
export function takeTyping(chat: ChatModel, { userID, userName, type, action }: TypingNotice): void {
  if (!userID || userID === loginUserManager.getUserId()) return;
  const entries = chat.typingUsers;
  clearTimeout(entries.get(userID)?.get('timeoutID'));
  if ((type !== TYPING_STATE.ON && type !== TYPING_STATE.FILE_ON) || chat.hasGuestActionsForbidden()) {
    entries.remove(userID);
    return;
  }
  const timeoutID = window.setTimeout(() => entries.remove(userID), EXPIRY_MS);
  const name = chat.chatUsers?.get(userID)?.get('name') ?? userName;
  entries.add({ userID, userName: name, type, action, timeoutID }, { merge: true });
}
