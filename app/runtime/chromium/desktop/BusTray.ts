import type { Image, MenuItem, Tray } from '../../api';
import { Emitter } from '../../common/Emitter';
import { ignore } from '../../common/promises';
import { argbOf, pixelsOf, shrunkTo } from '../pixels';
import { BUS_ITSELF, type Bus, type Endpoint } from './Bus';
import { TRAY_MENU_PATH, TrayMenu } from './TrayMenu';

export const TRAY_WATCHER: Endpoint = {
  destination: 'org.kde.StatusNotifierWatcher',
  path: '/StatusNotifierWatcher',
  interface: 'org.kde.StatusNotifierWatcher',
};
export const TRAY_ITEM = { path: '/StatusNotifierItem', interface: 'org.kde.StatusNotifierItem' };

/** A status notifier item. It has a connection to itself, since the panel drops it only when that ends. */
export class BusTray extends Emitter<{ click: [] }> implements Tray {
  private readonly menu: TrayMenu;
  private pixmaps: unknown[] = [];
  private icon: Image | undefined;
  private toolTip = '';
  private isDestroyed = false;

  constructor(
    private readonly bus: Bus,
    name: string,
  ) {
    super();
    this.menu = new TrayMenu(bus);
    // Without a method for clicks: every panel then opens the menu, also one that doesn't ask what the item is.
    bus.serve(TRAY_ITEM.path, { Scroll: () => [''] }, () => ({
      Category: bus.variant('s', 'Communications'),
      Id: bus.variant('s', name),
      Title: bus.variant('s', name),
      Status: bus.variant('s', 'Active'),
      IconName: bus.variant('s', ''),
      IconPixmap: bus.variant('a(iiay)', this.pixmaps),
      ToolTip: bus.variant('(sa(iiay)ss)', ['', [], this.toolTip, '']),
      ItemIsMenu: bus.variant('b', true),
      Menu: bus.variant('o', TRAY_MENU_PATH),
    }));
  }

  /** False while there is no panel. One that starts later, or again, is given the item then. */
  async appear(icon: Image): Promise<boolean> {
    const register = () => this.bus.call(TRAY_WATCHER, 'RegisterStatusNotifierItem', ['s', this.bus.name]);
    await this.loadIcon(icon);
    await this.bus.onSignal(BUS_ITSELF.interface, 'NameOwnerChanged', ([name, , owner]) => {
      if (name === TRAY_WATCHER.destination && owner) register().catch(ignore);
    });
    return register().then(
      () => true,
      () => false,
    );
  }

  private async loadIcon(icon: Image): Promise<void> {
    this.icon = icon;
    const pixels = shrunkTo(await pixelsOf(icon), { width: 128, height: 128 });
    if (this.icon === icon) this.pixmaps = pixels.width ? [[pixels.width, pixels.height, argbOf(pixels)]] : [];
  }

  private announce(member: string): void {
    if (!this.isDestroyed) this.bus.signal(TRAY_ITEM.path, TRAY_ITEM.interface, member);
  }

  setIcon(icon: Image): void {
    void this.loadIcon(icon).then(() => this.announce('NewIcon'));
  }

  setToolTip(text: string): void {
    this.toolTip = text;
    this.announce('NewToolTip');
  }

  setMenu(menu: MenuItem[]): void {
    if (!this.isDestroyed) this.menu.set(menu);
  }

  destroy(): void {
    if (!this.isDestroyed) this.bus.close();
    this.isDestroyed = true;
  }
}
