import type { Hits } from './Hits';

const STEPS: Partial<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 };

/** For every search box: its arrows and its Enter, which no dialog around it ever hears. `search` asks without a pause. */
export function hearKey(event: KeyboardEvent, hits: Hits | undefined, search: () => void): void {
  const step = STEPS[event.key];
  if (step && hits?.move(step)) event.preventDefault();
  if (event.key !== 'Enter') return;
  event.stopPropagation();
  // It ends a word that is still being composed.
  if (event.isComposing) return;
  event.preventDefault();
  search();
  hits?.pick(event.target as HTMLInputElement);
}
