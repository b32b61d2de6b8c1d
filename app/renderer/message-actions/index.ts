export { buildMessage } from './outgoing/buildMessage';
export type { OutgoingMessage, SendOptions } from './outgoing/OutgoingMessage';
export { repeatMessage, unsentMessages } from './unsent/unsentMessages';
