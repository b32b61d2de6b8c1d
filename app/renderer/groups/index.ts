export { fetchRoomInfo } from './fetchRoomInfo';
export { JoinGroupModalView } from './JoinGroupModalView';
export { loginByLinkState } from './loginByLinkState';
export type { RoomSummary } from './RoomService';
