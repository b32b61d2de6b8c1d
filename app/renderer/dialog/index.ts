export { DialogView } from './DialogView';
export { paintChatBackground } from './paintChatBackground';
