export { InfoMessagesListView } from './InfoMessagesListView';
