export { createSelectorsModule, useStore, type WithSelectors } from './selectors';
export {
  createPersistStoreModule,
  createSharedStoreModule,
  createStoreModule,
  resetAllStores,
  resettableStores,
} from './storeFactories';
export type { PersistStore, Store, StoreInitializer, StoreOptions } from './types';
