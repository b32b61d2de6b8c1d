/** A character, and no key that does something. AltGr brings some that have no key of their own. */
export function isWritingKey(event: KeyboardEvent): boolean {
  const isShortcut = (event.ctrlKey || event.altKey || event.metaKey) && !event.getModifierState('AltGraph');
  return !event.defaultPrevented && !isShortcut && event.key !== ' ' && [...event.key].length === 1;
}
