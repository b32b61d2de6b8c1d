export { type ChoiceEnd, type ForwardRequest, targetChoice } from './choice/TargetChoice';
export { MissedCountersModel, missedCounters } from './counters/MissedCountersModel';
export { ActiveChat, activeChatContext, useActiveChatContext } from './current/ActiveChat';
export { ActiveChatStore } from './current/ActiveChatStore';
export { closeRoom } from './current/closeRoom';
export { currentChatService } from './current/currentChatService';
export { ACCESS_CHANGES, untilChatCloses, untilChatGoes, untilDemotion, untilMessagesGo } from './current/endings';
export { draftedChats, findListedChat, getChatModelById } from './current/getChatModelById';
export { openChatWithUser } from './current/openChatWithUser';
export {
  isCallAboveChat,
  isInfoPanelOverChat,
  showInfoPanelBesideChat,
  toggleChatInfoPanel,
} from './current/toggleChatInfoPanel';
export type { ChatRow } from './display/chatRow';
export type { ComponentChat } from './display/componentChat';
export { describePresence, describeValidity, type HeadingInfo, headingInfo } from './display/headingInfo';
export { lastMessagePreview } from './display/lastMessagePreview';
export { type ProfileRow, personalInfo } from './display/personalInfo';
export type * from './events';
export { followChats } from './following/followChats';
export { conferenceOf, followConferences } from './following/followConferences';
export { isWordless, isWrittenHere, usesUpDraft } from './following/messageEvents';
export { checkStillThere, learnReadingMark, refreshChat } from './following/refreshChat';
export { chatPagePath } from './list/ChatPages';
export { ChatsCollection } from './list/ChatsCollection';
export { ContactsCollection } from './list/ContactsCollection';
export { DisplayOrder } from './list/DisplayOrder';
export type * from './record/attributes';
export { type AnyChat, BaseChatModel } from './record/BaseChatModel';
export { buildChatModel } from './record/buildChatModel';
export { ChatModel } from './record/ChatModel';
export { ContactModel } from './record/ContactModel';
export * from './record/chatKinds';
export { FoundMessageChatModel } from './record/FoundMessageChatModel';
export { toLastMessage } from './record/parseChatEntry';
export { roomChanges } from './record/roomChanges';
export { roomIDOf } from './record/roomIds';
export { showDeletionFailure } from './record/showDeletionFailure';
export { GlobalSearchModel } from './search/GlobalSearchModel';
export { searchResultItemTranslations } from './search/searchResultItemTranslations';
export { searchResultsTranslations } from './search/searchResultsTranslations';
