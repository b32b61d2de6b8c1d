const ARROWS = {
  vertical: { back: 'ArrowUp', forward: 'ArrowDown' },
  horizontal: { back: 'ArrowLeft', forward: 'ArrowRight' },
};

/** Arrow keys (wrapping round), Home and End over a row or column of items. Tells whether it used the key. */
export function moveFocusByKey(
  event: { key?: string; preventDefault(): void },
  items: HTMLElement[],
  direction: keyof typeof ARROWS,
): boolean {
  const current = items.indexOf(document.activeElement as HTMLElement);
  const targets = new Map([
    [ARROWS[direction].back, Math.max(current, 0) - 1],
    [ARROWS[direction].forward, (current + 1) % items.length],
    ['Home', 0],
    ['End', -1],
  ]);
  const target = targets.get(event.key ?? '');
  if (target === undefined) return false;

  event.preventDefault();
  items.at(target)?.focus();
  return true;
}
