export {
  conferenceApi,
  HAND_RAISING_PARTICIPANTS_PAGE_SIZE,
  HAND_RAISING_SOCKET,
  type HandRaisingPage,
  handRaisingUserListQueries,
  type RaisedHand,
} from './api';
export { ChatHeadingCallButtonView } from './call-button/ChatHeadingCallButtonView';
export { PhoneDialerView } from './dialer/PhoneDialerView';
export { ConferenceFinishView } from './finish';
export { CallHistoryView } from './history/CallHistoryView';
export { openMemberPicker } from './member-picker/openMemberPicker';
export { CallRequestView } from './request/CallRequestView';
export { CallControlWidgetView } from './row-control/CallControlWidgetView';
export { SearchedCallsView } from './search/SearchedCallsView';
export { ConferenceInformationModal } from './statistics/ConferenceInformationModal';
export { CallHistoryCollection } from './tab/CallHistoryCollection';
export { CallsSidebarView } from './tab/CallsSidebarView';
export {
  ConferencePanelView,
  deviceToolText,
  keepToolFocus,
  markDeviceTool,
  markTool,
  writeToolText,
} from './tools';
