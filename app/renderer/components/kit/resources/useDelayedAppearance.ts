import { startTransition, useEffect, useState } from 'react';

interface DelayOptions {
  appearenceDelay?: number;
  minDisplay?: number;
  defaultValue?: boolean;
}

/** Follows a flag late in both directions: a short load shows no placeholder, and a shown one does not flicker. */
export function useDelayedAppearance(
  value: boolean,
  { appearenceDelay = 500, minDisplay = 500, defaultValue = false }: DelayOptions = {},
): boolean {
  const [delayed, setDelayed] = useState(defaultValue);
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setDelayed(value)), value ? appearenceDelay : minDisplay);
    return () => clearTimeout(timer);
  }, [value, appearenceDelay, minDisplay]);
  return delayed;
}
