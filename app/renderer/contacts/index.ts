export { HeaderProfileView } from './HeaderProfileView';
export { UserDetailService } from './UserDetailService';
