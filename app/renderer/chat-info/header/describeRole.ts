import { CONFERENCE_TYPES } from '../../core/consts';
import { checkStatusAdmin, checkStatusOwner, checkStatusSpeaker } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { AnyChat } from '../../records/chats';

function nameRole(chat: AnyChat): string | undefined {
  const bits = chat.getUserStatus() ?? chat.getOwnRole();
  if (checkStatusAdmin(bits))
    return localizationManager.getPluralisation('owner-room-plural', checkStatusOwner(bits), true);
  if (chat.getSupportedCallTypes() !== CONFERENCE_TYPES.CONFERENCE) return undefined;
  return localizationManager.get(checkStatusSpeaker(bits) ? 'speaker-room' : 'listener-room');
}

/** "You are the owner of this group"; empty for a plain member, and for one who still waits to be let in. */
export function describeRole(chat: AnyChat): string {
  const role = chat.isRoomOrChannel() && !chat.get('waitingForJoinApprove') && nameRole(chat);
  if (!role) return '';
  return `${role} ${localizationManager.getPluralisation('owner-of-plural', chat.isReadOnlyChatWithout(), true)}`;
}
