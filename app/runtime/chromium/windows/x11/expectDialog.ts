import type { Off } from '../../../api';
import { FROM_PAGER, type XWindow } from './XWindow';

/**
 * The user waits in the window for a dialog of another program. Some managers leave the keyboard where it is when a
 * program shows its first window: it gets the keyboard here, unless the user has gone elsewhere.
 */
export function expectDialog({ x, id }: XWindow, title: string): Off {
  const listWindows = () => x.numbers(x.root, '_NET_CLIENT_LIST');
  const earlier = listWindows();
  return x.on('property', async (_, atom) => {
    if (atom !== x.atoms._NET_CLIENT_LIST) return;
    const [known, present] = await Promise.all([earlier, listWindows()]);
    const fresh = present.filter((window) => !known.includes(window));
    known.push(...fresh);
    for (const window of fresh) {
      const [name, [active]] = await Promise.all([
        x.property(window, '_NET_WM_NAME'),
        x.numbers(x.root, '_NET_ACTIVE_WINDOW'),
      ]);
      if (String(name) === title && active === id) x.askManager(window, '_NET_ACTIVE_WINDOW', FROM_PAGER, 0);
    }
  });
}
