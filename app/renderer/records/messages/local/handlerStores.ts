/*
 * Creates three separate global handler stores when the module loads, through the socket module's
 * factory, each given its own export name as a string.
 */
import { createGlobalHandlerStoreModule } from '../../../connection/socket';

export const MessageNewGlobalHandlerStore = createGlobalHandlerStoreModule('MessageNewGlobalHandlerStore');

export const MessageDeletedGlobalHandlerStore = createGlobalHandlerStoreModule('MessageDeletedGlobalHandlerStore');

/** Holds the handlers of "updatemessages". */
export const UpdateMessageErrorGlobalHandlerStore = createGlobalHandlerStoreModule(
  'UpdateMessageErrorGlobalHandlerStore',
);
