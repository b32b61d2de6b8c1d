/**
 * Checks written shortcuts and turns them into one spelling, so that they can be compared as plain
 * strings. Both functions take the part after the last plus as the key and the rest as modifiers;
 * the conversion itself rejects nothing, so unknown keys pass through as written.
 */
const KEY_CODES: Record<string, string> = {
  ESC: 'ESCAPE',
  RETURN: 'ENTER',
  PLUS: 'EQUAL',
  '=': 'EQUAL',
  '-': 'MINUS',
  ',': 'COMMA',
  '.': 'PERIOD',
  '[': 'BRACKETLEFT',
  ']': 'BRACKETRIGHT',
  UP: 'ARROWUP',
  DOWN: 'ARROWDOWN',
  LEFT: 'ARROWLEFT',
  RIGHT: 'ARROWRIGHT',
};

const MODIFIER = /^(CTRL|CONTROL|ALT|OPTION|SHIFT|CMD|COMMAND|META|SUPER|CMDORCTRL|COMMANDORCONTROL)$/;
const KEY = /^([A-Z\d]|F([1-9]|1\d|2[0-4])|SPACE|TAB|BACKSPACE|DELETE|INSERT|HOME|END|PAGEUP|PAGEDOWN)$/;

export function isAccelerator(text: string): boolean {
  const parts = text.toUpperCase().split('+');
  // "Ctrl++" ends in an empty key and is refused; the plus key has to be written as "Plus".
  const key = parts.pop() ?? '';
  return (
    (KEY.test(key) || Object.entries(KEY_CODES).flat().includes(key)) && parts.every((part) => MODIFIER.test(part))
  );
}

/** One spelling for every way to write a shortcut: "CommandOrControl+Shift+r" gives "CTRL+SHIFT+R". */
export function chordOf(accelerator: string, platform: string): string {
  const parts = accelerator.toUpperCase().split('+');
  const key = parts.pop() ?? '';
  const has = (...names: string[]) => names.some((name) => parts.includes(name));
  const hasEither = has('CMDORCTRL', 'COMMANDORCONTROL');
  // The order here is fixed, whatever the input's: "Shift+Ctrl+Esc" gives "CTRL+SHIFT+ESCAPE".
  return [
    (has('CTRL', 'CONTROL') || (hasEither && platform !== 'darwin')) && 'CTRL',
    has('ALT', 'OPTION') && 'ALT',
    has('SHIFT') && 'SHIFT',
    (has('CMD', 'COMMAND', 'META', 'SUPER') || (hasEither && platform === 'darwin')) && 'META',
    KEY_CODES[key] ?? key,
  ]
    .filter(Boolean)
    .join('+');
}
