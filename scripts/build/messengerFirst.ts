import type { Plugin } from 'vite-8';

export const MESSENGER = '\0messenger';

/**
 * The bundler puts modules and sheets in the order in which its entries need them, and takes the late entries by name.
 * Were the messenger's not the first, a dialog's would come before it, and a shared part's sheet after those that change
 * what it says.
 */
export function messengerFirst(): Plugin {
  return {
    name: 'messenger-first',
    enforce: 'pre',
    resolveId: (id) => (id === './pageStartup' ? MESSENGER : null),
    load: (id) => (id === MESSENGER ? `export * from '/app/renderer/startup/pageStartup'` : null),
  };
}
