export { openManager } from './about/openManager';
export { ChatInfoPanelView } from './panel/ChatInfoPanelView';
