import { createGlobalHandlerStoreModule } from '../../connection/socket';

export const UserUpdatedGlobalHandlerStore = createGlobalHandlerStoreModule('UserUpdatedGlobalHandlerStore');
