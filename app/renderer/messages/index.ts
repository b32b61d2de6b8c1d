export { showStickerFallback } from './bodies/brokenPictures';
export { MessageView } from './bubble/MessageView';
export type { MessageContextValue } from './entities/MessageContext';
export { Attachment } from './list/fragments/Attachment';
export { MessageListOnDemand as MessageList } from './list/MessageListOnDemand';
export { MessageContextMenu } from './list/menu/MessageContextMenu';
export * from './quotes/quoteTemplates';
export { NewMessagesDividerView } from './service/NewMessagesDividerView';
export { ServiceMessageView } from './service/ServiceMessageView';
