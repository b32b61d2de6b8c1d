import { createContext, type ReactNode } from 'react';
import { createStoreModule } from '../../../shared/stores';
import { encryptionManager } from './messageText';

type Cryptography = typeof encryptionManager;

/** The engine's secure random source needs no seeding, so the store is ready as soon as that source exists. */
export const CryptographyStore = createStoreModule(
  () => ({ ...encryptionManager, ready: typeof crypto.getRandomValues === 'function' }),
  { name: 'CryptographyStore' },
);

/** Read it with `useStrictContext`. */
export const cryptographyContext = createContext<Cryptography | null>(null);

export function CryptographyProvider({ children }: { children?: ReactNode }) {
  return <cryptographyContext.Provider value={encryptionManager}>{children}</cryptographyContext.Provider>;
}
