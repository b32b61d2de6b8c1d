import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';

/** Answers whether the chat of this moment is the open one. What arrives late must never land in another. */
export function watchOpenChat(): () => boolean {
  const roomID = appStateManager.getCurrentChatID();
  const isSameSession = loginUserManager.watchSession();
  return () => isSameSession() && appStateManager.getCurrentChatID() === roomID;
}
