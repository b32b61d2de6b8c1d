export { JoinGroupModalView } from './joining';

export const loadRoomLeaveModalView = async () => (await import('./leaving/RoomLeaveModalView')).RoomLeaveModalView;
export { InfoPanelExtNumberView } from './access/InfoPanelExtNumberView';
export { InfoPanelLinkView } from './access/InfoPanelLinkView';
export { GroupSettingsModalLoader } from './modal/GroupSettingsModalLoader';
export { editableRoomOf, type GroupModalOptions } from './modal/modalOptions';
export const loadAccessRequestsView = async () => (await import('./requests/AccessRequestsView')).AccessRequestsView;
export const loadGroupMembersPanelView = async () =>
  (await import('./members-panel/GroupMembersPanelView')).GroupMembersPanelView;
/** The list that picks people, a room's members among them. */
export const loadUsersListView = async () => (await import('./picker/UsersListView')).UsersListView;
export { memberChipIcon } from './rows/memberChipIcon';
