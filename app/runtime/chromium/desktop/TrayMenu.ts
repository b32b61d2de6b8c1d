/*
 * Serves a tray's menu to panels and turns their click events back into calls of the items' click
 * functions. Setting a menu flattens its tree into a map from id to item and child ids, from which
 * layouts and properties are answered. A signal with a new revision then tells panels to read it
 * again.
 */
import type { MenuItem } from '../../api';
import type { Bus, Typed } from './Bus';

export const TRAY_MENU_PATH = '/MenuBar';
/** The name that the panels' menu protocol goes by. */
export const TRAY_MENU_INTERFACE = 'com.canonical.dbusmenu';

type MenuEvent = [id: number, name: string];

/** The menu as panels read it. Ids are never used twice, so a click on an outdated menu chooses nothing. */
export class TrayMenu {
  /**
   * The root is always id 0 and exists from the start, so a panel can ask for the layout before a
   * menu is set.
   */
  private items = new Map<number, { item: MenuItem; children: number[] }>([
    [0, { item: { submenu: [] }, children: [] }],
  ]);
  private lastId = 0;
  private revision = 1;

  constructor(private readonly bus: Bus) {
    const methods = {
      GetLayout: (id: number): Typed => ['u(ia{sv}av)', this.revision, this.layoutOf(id)],
      // An empty list of ids asks for all items.
      GetGroupProperties: (ids: number[]): Typed => [
        'a(ia{sv})',
        (ids.length > 0 ? ids : [...this.items.keys()]).map((id) => [id, this.propertiesOf(id)]),
      ],
      Event: (...event: MenuEvent): Typed => this.hear([event], ['']),
      EventGroup: (events: MenuEvent[]): Typed => this.hear(events, ['ai', []]),
      AboutToShow: (): Typed => ['b', false],
      AboutToShowGroup: (): Typed => ['aiai', [], []],
    };
    bus.serve(TRAY_MENU_PATH, methods, () => ({
      Version: bus.variant('u', 3),
      Status: bus.variant('s', 'normal'),
      TextDirection: bus.variant('s', 'ltr'),
    }));
  }

  set(menu: MenuItem[]): void {
    this.items = new Map();
    const add = (item: MenuItem, id: number): number => {
      const shown = item.submenu?.filter(({ visible }) => visible !== false) ?? [];
      // Counts on across menus and depth first: for A with a child B, followed by C, the first
      // menu gets A 1, B 2 and C 3, and the next menu starts at 4.
      this.items.set(id, { item, children: shown.map((child) => add(child, ++this.lastId)) });
      return id;
    };
    add({ submenu: menu }, 0);
    // Comes after the map is complete, so a panel that asks at once gets the new menu. The 0 means
    // that everything from the root down has changed.
    this.bus.signal(TRAY_MENU_PATH, TRAY_MENU_INTERFACE, 'LayoutUpdated', ['ui', ++this.revision, 0]);
  }

  private hear(events: MenuEvent[], answer: Typed): Typed {
    for (const [id, name] of events) {
      // An id of an earlier menu finds no item, and the click then does nothing.
      const item = this.items.get(id)?.item;
      // After the answer has left: the item may be the one that quits.
      if (name === 'clicked' && item?.enabled !== false) setImmediate(() => item?.click?.());
    }
    return answer;
  }

  private layoutOf(id: number): unknown[] {
    const children = this.items.get(id)?.children ?? [];
    // Calls itself for each child, so the answer holds the whole tree below the id, without the
    // hidden items that set has left out.
    return [id, this.propertiesOf(id), children.map((child) => this.bus.variant('(ia{sv}av)', this.layoutOf(child)))];
  }

  private propertiesOf(id: number): object {
    // An unknown id is described as an enabled item with an empty label, instead of failing the
    // whole answer.
    const { label = '', type, enabled = true, checked, submenu } = this.items.get(id)?.item ?? {};
    const { bus } = this;
    if (type === 'separator') return { type: bus.variant('s', 'separator') };
    return {
      // A single underscore would mark the next letter as a key.
      label: bus.variant('s', label.replaceAll('_', '__')),
      enabled: bus.variant('b', enabled),
      ...(submenu && { 'children-display': bus.variant('s', 'submenu') }),
      ...((type === 'checkbox' || type === 'radio') && {
        'toggle-type': bus.variant('s', type === 'radio' ? 'radio' : 'checkmark'),
        'toggle-state': bus.variant('i', checked ? 1 : 0),
      }),
    };
  }
}
