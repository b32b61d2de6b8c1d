export { ConferencePanelView } from './ConferencePanelView';
export { type DeviceTool, deviceToolText, keepToolFocus, markTool, writeToolText } from './toolState';
