export * from './eventNames';
export { createGlobalHandlerStoreModule, type GlobalHandlerStore, useGlobalSocketHandler } from './globalHandlers';
export { keepAliveManager } from './keepAliveManager';
export { type ClientEvent, currentOwner, FORWARD_EVENT, outbox, SEND_EVENT } from './outbox';
export { SocketErrorProvider, SocketProvider } from './providers';
export { RetryTimer } from './RetryTimer';
export { droppedEvents, PROOF_OF_LIFE_MS, type SocketConnection, sentEvents } from './SocketConnection';
export { SocketStore } from './SocketStore';
export { type SocketIOManager, socketIOManager } from './socketIOManager';
