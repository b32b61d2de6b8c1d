export { JoinGroupModalView } from './joining';
export type { LeaveVariant } from './leaving/RoomLeaveModalView';

export const loadRoomLeaveModalView = async () => (await import('./leaving/RoomLeaveModalView')).RoomLeaveModalView;
export { InfoPanelExtNumberView } from './access/InfoPanelExtNumberView';
export { InfoPanelLinkView } from './access/InfoPanelLinkView';
export { GroupSettingsModalLoader } from './modal/GroupSettingsModalLoader';
export { editableRoomOf } from './modal/modalOptions';
export const loadAccessRequestsView = async () => (await import('./requests/AccessRequestsView')).AccessRequestsView;
export const loadGroupMembersPanelView = async () =>
  (await import('./members-panel/GroupMembersPanelView')).GroupMembersPanelView;
/** The list that picks people, a room's members among them. */
export { UsersListView } from './picker/UsersListView';
/** Small, so that others can build their lists of people on them. */
export { getDisplayedUserStatus } from './rows/memberTexts';
export { PeopleListView } from './rows/PeopleListView';
export { PersonRowView } from './rows/PersonRowView';
/** A member's menu, also of a running conference. */
export const loadMemberMenuView = async () => (await import('./member-menu/GroupMembersMenuView')).GroupMembersMenuView;
export { memberChipIcon } from './rows/memberChipIcon';
