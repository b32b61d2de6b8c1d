import type { Hits } from './Hits';

const STEPS: Partial<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1, Enter: 0 };

/**
 * For every search box: its arrows and its Enter, which no dialog around it ever hears. They choose from the list that
 * belongs to the text, so `search` asks for it without a pause.
 */
export function hearKey(event: KeyboardEvent, hits: Hits | undefined, search: () => void): void {
  const step = STEPS[event.key];
  if (step === 0) event.stopPropagation();
  // It ends a word that is still being composed, or chooses one.
  if (step === undefined || event.isComposing) return;
  if (!hits?.isAsked) search();
  if (hits?.press(event.target as HTMLInputElement, step) || step === 0) event.preventDefault();
}
