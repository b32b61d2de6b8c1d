export { DocumentMessageSender } from './documents/DocumentMessageSender';
export { buildMessage } from './outgoing/buildMessage';
export type { OutgoingMessage, SendOptions } from './outgoing/OutgoingMessage';
export { watchOpenChat } from './outgoing/watchOpenChat';
export * from './pinning';
export { repeatMessage, unsentMessages } from './unsent/unsentMessages';
export { type FetchedFile, FileUploadHelper } from './uploads/FileUploadHelper';
