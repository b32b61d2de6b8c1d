import * as z from 'zod/mini';
import type { StoreInitializer } from './types';

/** An empty `url` means the service's own address, or the page that it shows already. */
export const activeServiceSchema = z.object({ name: z.string(), url: z.string() });
export type ActiveService = z.infer<typeof activeServiceSchema>;

/** The messenger itself. */
export const DEFAULT_SERVICE: ActiveService = { name: 'Cordo', url: '' };

interface SuperAppState {
  activeService: ActiveService;
  setActiveService(service: ActiveService): void;
  setActiveDefaultService(): void;
}

export const superAppStoreName = 'superAppStore';

/** The host runs this too, to learn the store's members. Choosing the active service again is a change as well. */
export const superAppStoreInitializer: StoreInitializer<SuperAppState> = (set) => ({
  activeService: DEFAULT_SERVICE,
  setActiveService: ({ name, url }) => set({ activeService: { name, url } }),
  setActiveDefaultService: () => set({ activeService: { ...DEFAULT_SERVICE } }),
});
