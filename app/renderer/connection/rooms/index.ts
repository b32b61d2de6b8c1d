export { type RoleChange, roomApi } from './roomApi';
export * from './schemas';
