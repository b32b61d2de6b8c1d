export { ConferencePanelView } from './ConferencePanelView';
export { deviceToolText, keepToolFocus, markDeviceTool, markTool, writeToolText } from './toolState';
