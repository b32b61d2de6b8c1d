const MAC_SIGNS = { Ctrl: '⌃', Alt: '⌥', Shift: '⇧', Cmd: '⌘' };

/** "Shift+CmdOrCtrl+Z" as the system writes it: "Ctrl+Shift+Z", or "⇧⌘Z" on a Mac. */
export function acceleratorLabel(accelerator: string, platform: string): string {
  const isMac = platform === 'darwin';
  const keys = accelerator.replace('CmdOrCtrl', isMac ? 'Cmd' : 'Ctrl').split('+');
  const modifiers = Object.entries(MAC_SIGNS)
    .filter(([name]) => keys.includes(name))
    .map(([name, sign]) => (isMac ? sign : name));
  return [...modifiers, keys.at(-1)].join(isMac ? '' : '+');
}
