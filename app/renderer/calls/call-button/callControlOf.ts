import { appStateManager } from '../../core/app-state';
import { CHAT_TYPES, CONFERENCE_TYPES } from '../../core/consts';
import { activeConferenceStatus } from '../../records/calls';
import type { AnyChat } from '../../records/chats';

export const CALL_CONTROLS = {
  finish: { hook: 'js-finish-call', tooltip: 'conference-tools-tooltip-end-call' },
  join: { hook: 'js-start-audio-call', tooltip: 'conference-tools-tooltip-connect' },
  private: { hook: 'js-btn-audiocall', tooltip: 'chat-heading-tooltip-start-private-call' },
  group: { hook: 'js-btn-audiocall', tooltip: 'chat-heading-tooltip-start-call' },
  moderated: { hook: 'js-btn-conference-audiocall', tooltip: 'chat-heading-tooltip-start-conference' },
} as const;

export type CallControl = keyof typeof CALL_CONTROLS;

/** The one call control that a chat offers now, if any. */
export function callControlOf(chat: AnyChat): CallControl | undefined {
  const call = activeConferenceStatus(chat.roomID);
  // Whatever has become of the room meanwhile, who is in its call can hang up.
  if (call?.isTalking) return 'finish';

  const hasNobodyToCall = chat.hasPersonalChat() || chat.get('chatType') === CHAT_TYPES.SYSTEM;
  if (hasNobodyToCall || chat.isReadOnlyChatWithout() || chat.get('waitingForJoinApprove')) return undefined;
  if (call) return call.canJoin ? 'join' : undefined;
  if (chat.hasPhoneCallModel() && !appStateManager.hasTelephony()) return undefined;
  if (chat.isPrivateChat()) return 'private';

  const callTypes = chat.get('room')?.supportedCallTypes ?? (chat.get('supportedCallTypes') as string[] | undefined);
  if (!callTypes?.includes(CONFERENCE_TYPES.CONFERENCE)) return 'group';
  return chat.hasAdmin() ? 'moderated' : undefined;
}
