export { ChatHeadingCallButtonView } from './call-button/ChatHeadingCallButtonView';
export { PhoneDialerView } from './dialer/PhoneDialerView';
export { type ConferenceFinishOptions, ConferenceFinishView } from './finish';
export { openMemberPicker } from './member-picker/openMemberPicker';
export { CallRequestView } from './request/CallRequestView';
export { CallControlWidgetView } from './row-control/CallControlWidgetView';
export { CallHistoryCollection } from './tab/CallHistoryCollection';
export { CallsSidebarView } from './tab/CallsSidebarView';
export { ConferencePanelView, type DeviceTool, deviceToolText, markTool, writeToolText } from './tools';
