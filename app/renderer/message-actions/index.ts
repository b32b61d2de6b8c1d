export { buildMessage } from './outgoing/buildMessage';
export type { OutgoingMessage, SendOptions } from './outgoing/OutgoingMessage';
export * from './pinning';
export { repeatMessage, unsentMessages } from './unsent/unsentMessages';
