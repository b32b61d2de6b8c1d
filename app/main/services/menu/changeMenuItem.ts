import type { MenuItem } from '../../../runtime/api';

/** Nothing shows the change until the menu is installed again. */
export function changeMenuItem(menu: MenuItem[], id: string, change: Pick<MenuItem, 'visible' | 'checked'>): void {
  for (const item of menu) {
    if (item.id === id) Object.assign(item, change);
    changeMenuItem(item.submenu ?? [], id, change);
  }
}
