import { createSelectorsModule, createSharedStoreModule } from '../../../shared/stores';
import { superAppStoreInitializer, superAppStoreName } from '../../../shared/stores/superAppState';

/** Which embedded service the main window shows. The host follows it, and may set it at any time. */
export const superAppStore = createSelectorsModule(
  createSharedStoreModule(superAppStoreInitializer, { name: superAppStoreName }),
);
