export { createSelectorsModule, useStore } from './selectors';
export { createPersistStoreModule, createSharedStoreModule, createStoreModule, resetAllStores } from './storeFactories';
export type { PersistStore, Store, StoreInitializer } from './types';
