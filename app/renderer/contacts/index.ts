export { HeaderProfileView } from './HeaderProfileView';
