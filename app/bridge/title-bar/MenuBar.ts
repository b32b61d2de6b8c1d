import type { PageMenuItem, PageWindow } from '../../runtime/api/page';
import { MenuList } from './MenuList';
import { part } from './part';

const MODIFIER_KEYS = ['Control', 'Shift', 'Alt', 'Meta'];

interface OpenMenu {
  index: number;
  list: MenuList;
  listening: AbortController;
}

/** The open list and the highlighted row, by the keys of their items. */
interface MenuPlace {
  listKey: string | undefined;
  rowKey: string | undefined;
}

/** The application menu. It never takes the focus: the edit commands act on the caret and selection of the page. */
export class MenuBar {
  readonly element = part('div', 'title-bar__menu');
  private entries: { item: PageMenuItem; button: HTMLElement }[] = [];
  private opened: OpenMenu | undefined;

  constructor(
    private readonly window: PageWindow,
    private readonly platform: string,
  ) {
    this.element.role = 'menubar';
    this.element.addEventListener('mousedown', (event) => event.preventDefault());
  }

  show(menu: PageMenuItem[]): void {
    // The window reports its menu with every other change too.
    if (JSON.stringify(menu) === JSON.stringify(this.entries.map(({ item }) => item))) return;
    const { place } = this;
    this.close();
    this.entries = menu.map((item, index) => ({ item, button: this.createButton(item, index) }));
    this.element.replaceChildren(...this.entries.map(({ button }) => part('div', 'title-menu', button)));
    this.returnTo(place);
  }

  get place(): MenuPlace | undefined {
    if (!this.opened) return undefined;
    const { index, list } = this.opened;
    return { listKey: this.entries[index]?.item.key, rowKey: list.currentKey };
  }

  /** The host may change the menu at any time, also while somebody is reading it. */
  returnTo(place: MenuPlace | undefined): void {
    if (!place) return;
    this.unfold(this.entries.findIndex(({ item }) => item.key === place.listKey))?.returnTo(place.rowKey);
  }

  /** F10 opens the first list. While one is open, the page hears no key. */
  handleKey(event: KeyboardEvent): void {
    const isMenuKey = event.key === 'F10' && !(event.shiftKey || event.ctrlKey || event.altKey || event.metaKey);
    if (!this.opened && !(isMenuKey && this.entries.length > 0)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // As a click, which is what the page takes for a use of the menu.
    if (this.opened) this.steer(this.opened, event.key);
    else this.entries[0]?.button.click();
  }

  close(): void {
    if (!this.opened) return;
    const { index, list, listening } = this.opened;
    this.opened = undefined;
    listening.abort();
    list.element.remove();
    this.entries[index]?.button.setAttribute('aria-expanded', 'false');
  }

  private steer({ index, list }: OpenMenu, key: string): void {
    const count = this.entries.length;
    if (key === 'ArrowDown' || key === 'ArrowUp') list.step(key === 'ArrowDown' ? 1 : -1);
    else if (key === 'Home' || key === 'End') list.jumpTo(key === 'Home' ? 0 : -1);
    else if (key === 'ArrowRight') this.open((index + 1) % count)?.jumpTo(0);
    else if (key === 'ArrowLeft') this.open((index + count - 1) % count)?.jumpTo(0);
    else if (key === 'Enter' || key === ' ') list.chooseCurrent();
    else if (!MODIFIER_KEYS.includes(key)) this.close();
  }

  private open(index: number): MenuList | undefined {
    const list = this.unfold(index);
    if (list) this.window.reportMenuShown();
    return list;
  }

  private unfold(index: number): MenuList | undefined {
    const entry = this.entries[index];
    if (!entry) return undefined;
    this.close();
    const list = new MenuList(entry.item, this.platform, ({ key }) => {
      this.close();
      this.window.activateMenuItem(key);
    });
    const listening = new AbortController();
    const { signal } = listening;
    const closeFromOutside = (event: Event) => event.composedPath().includes(this.element) || this.close();
    addEventListener('pointerdown', closeFromOutside, { capture: true, signal });
    for (const type of ['blur', 'resize']) addEventListener(type, () => this.close(), { signal });
    this.opened = { index, list, listening };
    entry.button.setAttribute('aria-expanded', 'true');
    entry.button.after(list.element);
    return list;
  }

  private createButton({ label }: PageMenuItem, index: number): HTMLElement {
    const button = part('button', 'title-menu__button', label);
    Object.assign(button, { type: 'button', role: 'menuitem', ariaHasPopup: 'menu', ariaExpanded: 'false' });
    button.tabIndex = index === 0 ? 0 : -1;
    button.addEventListener('click', ({ detail: clickCount }) => {
      if (this.opened?.index === index) return this.close();
      const list = this.open(index);
      if (clickCount === 0) list?.jumpTo(0);
    });
    // Not "mouseenter": a button that is drawn anew under a resting pointer would open its list.
    button.addEventListener('mousemove', () => this.opened && this.opened.index !== index && this.open(index));
    return button;
  }
}
