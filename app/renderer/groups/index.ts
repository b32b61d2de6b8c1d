export { JoinGroupModalView } from './JoinGroupModalView';

export const loadRoomLeaveModalView = async () => (await import('./leaving/RoomLeaveModalView')).RoomLeaveModalView;
