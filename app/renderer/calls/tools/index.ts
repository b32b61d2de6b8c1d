export { ConferencePanelView } from './ConferencePanelView';
export { type DeviceTool, deviceToolText, markTool, writeToolText } from './toolState';
