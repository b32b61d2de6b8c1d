const KEY_CODES: Record<string, string> = {
  ESC: 'ESCAPE',
  RETURN: 'ENTER',
  PLUS: 'EQUAL',
  '=': 'EQUAL',
  '-': 'MINUS',
  ',': 'COMMA',
  '.': 'PERIOD',
  UP: 'ARROWUP',
  DOWN: 'ARROWDOWN',
  LEFT: 'ARROWLEFT',
  RIGHT: 'ARROWRIGHT',
};

/** One spelling for every way to write a shortcut: "CommandOrControl+Shift+r" gives "CTRL+SHIFT+R". */
export function chordOf(accelerator: string, platform: string): string {
  const parts = accelerator.toUpperCase().split('+');
  const key = parts.pop() ?? '';
  const has = (...names: string[]) => names.some((name) => parts.includes(name));
  const hasEither = has('CMDORCTRL', 'COMMANDORCONTROL');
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
