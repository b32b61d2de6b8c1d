import type { Contents, Off } from '../../../runtime/api';

interface Entry {
  stamp: string;
  off: Off;
}

/** Shortcuts that act while their page has the keyboard, also for a held key. The page never sees their keys. */
const entriesByPage = new WeakMap<Contents, Entry[]>();

const stampOf = (page: Contents, accelerator: string) => page.chordOf(accelerator) ?? accelerator;

/** Of two callbacks for one key, only the earlier runs. */
export function registerShortcut(page: Contents, accelerators: string | string[], callback: () => void): void {
  for (const accelerator of [accelerators].flat()) {
    if (!page.chordOf(accelerator)) console.error(`"${accelerator}" is not a valid accelerator.`);
    const entry = { stamp: stampOf(page, accelerator), off: page.onShortcut(accelerator, callback, { repeats: true }) };
    entriesByPage.set(page, [...(entriesByPage.get(page) ?? []), entry]);
  }
}

export function unregister(page: Contents, accelerators: string | string[]): void {
  const entries = entriesByPage.get(page) ?? [];
  for (const accelerator of [accelerators].flat()) {
    const index = entries.findIndex(({ stamp }) => stamp === stampOf(page, accelerator));
    if (index >= 0) entries.splice(index, 1)[0]?.off();
  }
}

export function isRegistered(page: Contents, accelerator: string): boolean {
  return entriesByPage.get(page)?.some(({ stamp }) => stamp === stampOf(page, accelerator)) ?? false;
}
