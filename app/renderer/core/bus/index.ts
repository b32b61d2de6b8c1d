export { APP_EVENTS, MESSAGE_SOCKET, MVC_GLOBAL_EVENT } from './appEvents';
export { type ChannelName, channel } from './channel';
export { createEvents } from './createEvents';
export { eventBus } from './eventBus';
