export { ChatContentView } from './ChatContentView';
export { chatHelpers } from './chatHelpers';
