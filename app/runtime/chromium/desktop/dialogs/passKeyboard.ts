import type { AppWindow } from '../../../api';
import type { ManagedWindow } from '../../../common/ManagedWindow';
import { ignore } from '../../../common/promises';

/**
 * Opens a dialog for what the user has just done in the window. It takes a while to show: until it has the keyboard, an
 * Enter that is meant for it would send what stands half written beneath.
 */
export async function passKeyboard<Answer>(
  window: AppWindow | undefined,
  open: () => Promise<Answer>,
): Promise<Answer> {
  if (!window) return open();
  const pages = [window, ...(window as ManagedWindow).views].map(({ contents }) => contents);
  const holds = pages.map((page) => page.onShortcut('Enter', ignore));
  const endHolds = () => {
    for (const end of holds.splice(0)) end();
  };
  const stopWaiting = window.once('blur', endHolds);
  try {
    return await open();
  } finally {
    stopWaiting();
    endHolds();
  }
}
