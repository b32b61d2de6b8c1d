export { contactMessageTemplate, documentMessageTemplate, locationMessageTemplate } from './bodies/bodyTemplates';
export { showStickerFallback } from './bodies/brokenPictures';
export { MessageView } from './bubble/MessageView';
export { MessageContext, useMessageContext } from './entities/MessageContext';
export { MessageFragmentEntities } from './entities/MessageFragmentEntities';
export { useUrlUtils } from './entities/useUrlUtils';
export * from './quotes/quoteTemplates';
export { NewMessagesDividerView } from './service/NewMessagesDividerView';
export { ServiceMessageView } from './service/ServiceMessageView';
