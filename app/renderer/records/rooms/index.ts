export { fetchRoomInfo } from './fetchRoomInfo';
export { loginByLinkState } from './loginByLinkState';
export { RoomService, type RoomSummary } from './RoomService';
export { type RoleChange, roomApi } from './roomApi';
export * from './schemas';
export { showRequestFailure } from './showRequestFailure';
