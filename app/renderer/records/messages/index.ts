export { BLOCK_TYPES } from './BlockModel';
export * from './deletion';
export * from './dependentFields';
export * from './files/addresses';
export * from './files/attachmentTypes';
export { getFieldFromFile } from './files/getFieldFromFile';
export { followMessages } from './followMessages';
export { MessageBlockModel } from './history/MessageBlockModel';
export { type HistoryRow, MessageDayModel } from './history/MessageDayModel';
export {
  BEFORE_ALL_MESSAGES,
  type HistoryFetchOptions,
  MessagesCollection,
  PAGE_SIZE,
} from './history/MessagesCollection';
export { UnreadMentionsCollection } from './history/UnreadMentionsCollection';
export { isEditable } from './isEditable';
export * from './kinds';
export * from './local/handlerStores';
export * from './local/intervals';
export type * from './local/LocalMessage';
export * from './local/listConstants';
export { messageQueries } from './local/messageQueries';
export * from './local/normalizeMessageList';
export * from './local/transforms';
export { mapLink } from './mapLink';
export { type LatLng, mapServices } from './mapServices';
export { checkMention, getMentionsFromEntities } from './mentions';
export { messageApi } from './messageApi';
export { copyOf } from './model/copyOf';
export type { MessageAttributes } from './model/MessageAttributes';
export { MessageModel, type PinChange } from './model/MessageModel';
export { mergeReactions, type ReactionChange } from './model/mergeReactions';
export type { ReadingDetails } from './model/readingDetails';
export type { MessageData } from './model/templateData';
export * from './pins/pages';
export * from './pins/pinnedMessageTexts';
export * from './pins/schemas';
export * from './pins/shortEntry';
export * from './readNotice';
export * from './search/MessageSearchStore';
export * from './search/schemas';
export { callTextToMarkup, getCallText } from './service/callTexts';
export { followedPeople, withRenamedUser } from './service/renames';
export { type ServiceMessageData, ServiceMessageModel } from './service/ServiceMessageModel';
export { describeLinkGuests, describePinnedItem, isJoinRequest, listNames } from './service/sentences';
export { shownChange } from './userChange';
export * from './wire/detailsSchemas';
export * from './wire/MessageRecord';
export * from './wire/nestedSchemas';
export { type Page, pageParamsSchema, pageSchema } from './wire/paging';
export { type Answer, isAboutKind, readAnswer } from './wire/readAnswer';
export * from './wire/schemas';
