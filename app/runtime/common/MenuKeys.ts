import type { Off } from '../api';
import type { BaseContents } from './BaseContents';
import type { ManagedWindow } from './ManagedWindow';
import { usableItems } from './menus';

type MenuOwner = Pick<ManagedWindow, 'menu' | 'openMenu'> & { contents: BaseContents };

/**
 * The keys of a window's menu act in every page of the application: an outside page, or a small window without a title
 * bar, would else be a place that the keyboard cannot leave.
 */
export class MenuKeys {
  private readonly pages = new Map<BaseContents, Off[]>();
  private readonly owners = new Set<MenuOwner>();

  reach(page: BaseContents): void {
    this.pages.set(page, this.listenIn(page));
    page.once('destroyed', () => this.pages.delete(page));
  }

  changed(owner: MenuOwner): void {
    this.owners.add(owner);
    this.listenAnew();
  }

  closed(owner: MenuOwner): void {
    if (this.owners.delete(owner)) this.listenAnew();
  }

  private listenAnew(): void {
    for (const [page, offs] of this.pages) {
      for (const off of offs) off();
      this.pages.set(page, this.listenIn(page));
    }
  }

  private listenIn(page: BaseContents): Off[] {
    return [...this.owners].flatMap((owner) => {
      const items = [...usableItems(owner.menu).values()];
      const keys = items.flatMap(({ accelerator, click }) =>
        accelerator && click ? page.onShortcut(accelerator, () => click()) : [],
      );
      // The owner's own title bar hears this one itself.
      return owner.contents === page ? keys : [...keys, page.onShortcut('F10', () => owner.openMenu())];
    });
  }
}
