export { APP_EVENTS, MESSAGE_SOCKET, MVC_GLOBAL_EVENT, SOCKET_IS_BACK } from './appEvents';
export { type Answering, type ChannelName, channel, type RequestName } from './channel';
export { createEvents } from './createEvents';
export { eventBus } from './eventBus';
export type * from './raised';
export type { EventName, Handlers, Known, Payload, PlainEmitter, TypedEmitter } from './TypedEmitter';
