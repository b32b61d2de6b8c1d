export { ChatInfoPanelView } from './panel/ChatInfoPanelView';
