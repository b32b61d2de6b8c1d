/*
 * Answers by the current chat's isReadOnlyChatWithout, and with false when no chat is current.
 */
import { appStateManager } from '../core/app-state';
import type { AnyChat } from '../records/chats';

export function isCurrentChatChannel(): boolean {
  return Boolean((appStateManager.getCurrentChat() as AnyChat | undefined)?.isReadOnlyChatWithout());
}
