export { ChatContentView } from './ChatContentView';
export { ChatModel } from './ChatModel';
export { chatHelpers } from './chatHelpers';
export { MissedCountersModel } from './MissedCountersModel';
