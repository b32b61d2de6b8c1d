import type { MenuItem } from '../api';
import type { PageMenuItem } from '../api/page';

/** Keys are places in the tree ("0.2"), so a page can name only what the menu offers. */
export function describeMenu(items: MenuItem[], prefix = ''): PageMenuItem[] {
  return items.flatMap((item, index) => {
    if (item.visible === false) return [];
    const key = `${prefix}${index}`;
    return {
      key,
      label: item.label ?? '',
      type: item.type ?? 'normal',
      checked: item.checked ?? false,
      enabled: item.enabled ?? true,
      accelerator: item.accelerator,
      submenu: item.submenu && describeMenu(item.submenu, `${key}.`),
    };
  });
}

/** Every item that can be chosen now, by its key. */
export function usableItems(items: MenuItem[], prefix = ''): Map<string, MenuItem> {
  return new Map(
    items.flatMap((item, index): [string, MenuItem][] => {
      if (item.visible === false || item.enabled === false) return [];
      return item.submenu ? [...usableItems(item.submenu, `${prefix}${index}.`)] : [[`${prefix}${index}`, item]];
    }),
  );
}
