/*
 * Builds the general part of a member's menu: chat, call, removal and changes of role. Conditions
 * on the two user types, the viewer's rights and any running call are worked out once, and the
 * entries combine them in isOffered. Role changes go through changeRole, while removal is handed
 * in by the caller as deleteUser. Chatting and calling go through withDetail, which first requests
 * the member's details if created is not known.
 */
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { MEMBERS_MENU_OPTIONS, USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { callUser, getCallManager } from '../../records/calls';
import { openChatWithUser } from '../../records/chats';
import { UserDetailService, type UserFields } from '../../records/users';
import { changeRole, type Role } from './changeMember';
import type { Member, MemberMenuEntry, MemberMenuOptions } from './MemberMenuEntry';
import { standingOf } from './standingOf';

const { DEFAULT, PHONE, EXTERNAL } = USER_TYPES;

/** The id of a private chat depends on who of the two was created first, which not every list tells. */
function withDetail(member: Member, use: (user: UserFields) => void): void {
  // The handler gets a shallow copy, so setting a field on it doesn't touch the model. A failed
  // request is only logged.
  if (member.get('created')) use({ ...member.attributes });
  else UserDetailService.getUserDetail(member.get('_id'), use).catch(() => log.error("Can't get user information"));
}

function openUserChat(user: UserFields): void {
  openChatWithUser(user);
  channel('app-channel').trigger(APP_EVENTS.APP_COLLAPSE_CALL_VIEW);
}

export function memberEntries(options: MemberMenuOptions, deleteUser: () => void): MemberMenuEntry[] {
  const { model: member, chatId = '', isEdit, isConference } = options;
  const { isOwn, isAdmin, isMemberAdmin, isMemberSpeaker } = standingOf(options);
  const [type, viewerType] = [member.get('type'), loginUserManager.getUserType()];
  // Two EXTERNAL users are kept apart; if only one of the two is EXTERNAL, the member stays
  // reachable.
  const isReachable = !isOwn && !isEdit && !(type === EXTERNAL && viewerType === EXTERNAL);
  // Matters only for members of type PHONE; others can be called even with telephony off.
  const isPhoneOutOfReach = viewerType === EXTERNAL || viewerType === PHONE || appStateManager.isTelephonyOff();
  // The line is busy if any one of three sources says so: the call manager or either flag from the
  // caller.
  const isLineFree = !getCallManager().getActiveCallRoomId() && !options.hasActiveCall && !options.isActiveConference;
  const isManaged = !isOwn && isAdmin;

  // Supplies title, icon and action; option and isOffered stay with the entry it is spread into.
  // For 'speaker' and false the title key is 'group-members-menu-remove-speaker-rights' and the
  // icon 'demoted-speaker-indicator'.
  const roleEntry = (role: Role, isGranted: boolean) => ({
    title: localizationManager.get(`group-members-menu-${isGranted ? `set-as-${role}` : `remove-${role}-rights`}`),
    icon: {
      iconType: `${isGranted ? '' : 'demoted-'}${role}-indicator`,
      iconNamespace: 'memberRole',
      iconOptions: { color: 'var(--color-default)' },
    },
    action: () => changeRole(chatId, member, role, isGranted),
  });

  // Speaker entries are withheld for an administrator, whose admin rights must go first. Only
  // DEFAULT users can be made administrators, but the rights can be taken from a member of any
  // type.
  return [
    {
      option: MEMBERS_MENU_OPTIONS.OPEN_CHAT,
      title: localizationManager.get('go-to-chat'),
      icon: { iconType: 'chat', iconNamespace: 'sidebar', iconClass: 'svg-icon__chat--fill svg-icon__chat--mini' },
      isOffered: isReachable && type !== PHONE,
      action: () => withDetail(member, openUserChat),
    },
    {
      option: MEMBERS_MENU_OPTIONS.CALL,
      title: localizationManager.get('call-up'),
      icon: { iconType: 'call', iconNamespace: 'dropMenu' },
      isOffered: isReachable && isLineFree && !(type === PHONE && isPhoneOutOfReach),
      action: () => withDetail(member, callUser),
    },
    {
      option: MEMBERS_MENU_OPTIONS.DELETE,
      title: localizationManager.get('remove'),
      icon: { iconType: 'delete', iconNamespace: 'dropMenu' },
      isDanger: true,
      isOffered: isManaged,
      action: deleteUser,
    },
    {
      option: MEMBERS_MENU_OPTIONS.MAKE_ADMIN,
      isOffered: isManaged && !isMemberAdmin && type === DEFAULT,
      ...roleEntry('admin', true),
    },
    {
      option: MEMBERS_MENU_OPTIONS.DEMOTED_ADMIN,
      isOffered: isManaged && isMemberAdmin,
      ...roleEntry('admin', false),
    },
    {
      option: MEMBERS_MENU_OPTIONS.MAKE_SPEAKER,
      isOffered: isManaged && isConference && !isMemberAdmin && !isMemberSpeaker,
      ...roleEntry('speaker', true),
    },
    {
      option: MEMBERS_MENU_OPTIONS.DEMOTED_SPEAKER,
      isOffered: isManaged && isConference && !isMemberAdmin && isMemberSpeaker,
      ...roleEntry('speaker', false),
    },
  ];
}
