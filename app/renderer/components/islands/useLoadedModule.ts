import { useEffect, useState } from 'react';

/**
 * Gives a module once it has been wanted and has come; `load` must stay the same function. Unlike a suspended
 * component, whose showing React holds back for 300 ms, it is drawn at once. The next wish repeats a failed load.
 */
export function useLoadedModule<Module extends object>(load: () => Promise<Module>, isWanted: boolean) {
  const [loaded, setLoaded] = useState<Module>();
  useEffect(() => {
    if (isWanted) load().then(setLoaded, (error) => console.error('[useLoadedModule] Failed to load', error));
  }, [load, isWanted]);
  return loaded;
}
