export { type ConferenceFinishOptions, ConferenceFinishView } from './finish';
export { openMemberPicker } from './member-picker/openMemberPicker';
export { CallRequestView } from './request/CallRequestView';
export { ConferencePanelView, type DeviceTool, deviceToolText, markTool, writeToolText } from './tools';
