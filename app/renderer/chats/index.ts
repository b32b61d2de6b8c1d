export { chatHelpers } from './chatHelpers';
export { ChatContentView } from './page/ChatContentView';
