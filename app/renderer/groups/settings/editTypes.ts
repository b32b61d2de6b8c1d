/*
 * Lists the entries that lead to a room's further settings and gives the short value shown beside
 * each. The list is fixed data: `step` decides availability and value, while `type` becomes part
 * of the class name by which the form finds the entry.
 */
import { EDIT_GROUP_STEPS } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { RoomAttributes } from '../../records/rooms';

export const EDIT_TYPES = [
  {
    step: EDIT_GROUP_STEPS.CALL_TYPES,
    type: 'call-type',
    titleKey: 'call-type',
    icon: 'group-call-type',
    namespace: 'infoPanel',
  },
  {
    step: EDIT_GROUP_STEPS.EXTERNAL_LINK,
    type: 'ext-link',
    titleKey: 'access-by-link',
    icon: 'link',
    namespace: 'media',
  },
  {
    step: EDIT_GROUP_STEPS.EXTENSION_NUMBER,
    type: 'ext-number',
    titleKey: 'extension-number',
    icon: 'ext-number',
    namespace: 'media',
  },
  {
    step: EDIT_GROUP_STEPS.PERMISSIONS,
    type: 'permissions',
    titleKey: 'permissions',
    icon: 'permissions',
    namespace: 'settings',
  },
  {
    step: EDIT_GROUP_STEPS.GROUP_MEMBERS,
    type: 'members',
    titleKey: 'chat-members',
    icon: 'group-members',
    namespace: 'infoPanel',
  },
] as const;

/** What stands at an entry's end. */
export function getEditItemValue(step: number, room: RoomAttributes): string {
  if (step === EDIT_GROUP_STEPS.EXTERNAL_LINK) return room.link ? '1' : '0';
  if (step === EDIT_GROUP_STEPS.EXTENSION_NUMBER) return room.extensionNumber ? '1' : '0';
  if (step !== EDIT_GROUP_STEPS.CALL_TYPES) return '';
  // A room without `supportedCallTypes` reads as one with regular calls.
  const key = room.supportedCallTypes?.conference ? 'new-group-modal-conference' : 'new-group-modal-call';
  const call = localizationManager.getPluralisation('call-plural', 1).toLowerCase();
  // `replace` minds the case, so both texts are lowered first. It takes out the first match only:
  // "group call" without "call" leaves "group ", blank included.
  return localizationManager.get(key).toLowerCase().replace(call, '');
}
