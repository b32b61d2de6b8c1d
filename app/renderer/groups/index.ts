export { JoinGroupModalView } from './JoinGroupModalView';
