export { MessageSearchStore } from '../records/messages';
export { SearchDialogMessageInput, SearchDialogMessagesView } from './places';
export { SearchButtonView } from './SearchButtonView';
