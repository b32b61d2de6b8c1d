export { contactMessageTemplate, documentMessageTemplate, locationMessageTemplate } from './bodies/bodyTemplates';
export { showStickerFallback } from './bodies/brokenPictures';
export { MessageView } from './bubble/MessageView';
export * from './quotes/quoteTemplates';
export { NewMessagesDividerView } from './service/NewMessagesDividerView';
export { ServiceMessageView } from './service/ServiceMessageView';
