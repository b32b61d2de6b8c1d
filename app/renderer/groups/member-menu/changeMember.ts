import { tell } from '../../core/alerts';
import { CASES, userStatus } from '../../core/consts';
import { deleteStatus, getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { type MemberChanges, RoomService } from '../../records/rooms';
import { isCurrentChatChannel } from '../isCurrentChatChannel';
import type { Member } from './MemberMenuEntry';

export type Role = 'admin' | 'speaker';

const OUTCOMES = {
  admin: { granted: 'promoted-to-administrator', revoked: 'downgraded-to-user-from-admin' },
  speaker: { granted: 'promoted-to-speaker', revoked: 'downgraded-to-user-from-speaker' },
};

/** The layout shows it: a removed member's row, and its menu, are gone before the answer comes. */
function report(titleKey: string, message: string): void {
  void tell({ title: localizationManager.get(titleKey), message, isAlert: true });
}

function send(chatId: string, changes: MemberChanges, onDone: () => void): void {
  RoomService.changeUsers(chatId, changes).then(onDone, () => report('try-later', localizationManager.get('error')));
}

export function removeMember(chatId: string, member: Member): void {
  const outcome = localizationManager.getFormatting('user-delete-formatting', member.get('name') ?? '');
  send(chatId, { delete: [member.get('_id')] }, () => report('successfully', outcome));
}

/** The server takes the whole role, so the member's other bits travel along. */
export function changeRole(chatId: string, member: Member, role: Role, isGranted: boolean): void {
  const before = member.getUserStatus() ?? 0;
  const status = isGranted ? before | userStatus[role] : deleteStatus(before, userStatus[role]);
  const key = OUTCOMES[role][isGranted ? 'granted' : 'revoked'];
  const outcome = getFormattedStrWithChatTypeCase(isCurrentChatChannel(), key, CASES.GENITIVE);
  send(chatId, { update: [{ id: member.get('_id'), status }] }, () => {
    // Else the room's update has been here first, and knows better.
    if ((member.getUserStatus() ?? 0) === before) member.setUserStatus(status);
    report('successfully', `${outcome} ${member.get('name') ?? ''}`);
  });
}
