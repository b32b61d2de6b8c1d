import $ from 'jquery';
import type { ComponentType } from 'react';
import { Event } from '../../core/mvc';
import { moveFocusByKey, trapFocus } from '../focus';
import { BaseView, claimKey, onWindowResize, View } from '../view';
import type { ContextMenuItem, ContextMenuModel, MenuSubviewProps } from './ContextMenuModel';
import { CONTEXT_MENU_WIDTH } from './constants';
import contextMenuTemplate from './contextMenu.hbs';
import contextMenuItemsTemplate from './contextMenuItems.hbs';
import { MenuLayout } from './MenuLayout';
import './contextMenu.css';

const LIST = '.js-context-menu';
const ENTRY = '.js-select-item';

let openMenu: ContextMenuComponent | undefined;

const linkOf = (entry: Element) => entry.firstElementChild as HTMLElement;
const submenuOf = (entry: Element) => entry.querySelector<HTMLElement>(LIST);
const enabledLinks = (list: Element | null | undefined) =>
  [...(list?.children ?? [])].map(linkOf).filter((link) => link.ariaDisabled !== 'true');

/** A menu over the whole page, built anew for every opening. There is one at a time. */
@View({ className: 'context-menu__box', escapeEvent: 'contextMenu' })
export class ContextMenuComponent extends BaseView<ContextMenuModel> {
  declare escapeEvent: string;
  declare private layout?: MenuLayout;
  declare private releases: (() => void)[];
  declare private isClosed?: boolean;

  initialize(): void {
    openMenu?.remove();
    openMenu = this;
    this.releases = [
      onWindowResize(() => this.renderOverlay()),
      claimKey('escape', this.escapeEvent, (event) => this.handleClose(event)).release,
      trapFocus(this.el),
    ];
  }

  @Event('click')
  @Event('contextmenu')
  handleClick(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    // The path, because the attached component may have redrawn the clicked element away by now.
    const path = event.originalEvent?.composedPath() ?? [event.target];
    if (!this.$el.children().is((_index, child) => path.includes(child))) this.remove();
  }

  /** A press on an entry must not drop the text selection that the entry is about to act on. */
  @Event(`mousedown ${ENTRY}`)
  keepSelection(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
  }

  /** The menu is gone before the action runs, so the action may open another menu or a popup. */
  @Event(`click ${ENTRY}`)
  handleSelectedItem(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const entry: HTMLElement = event.currentTarget;
    // A click in a submenu also passes the entry that holds it.
    if (!linkOf(entry).contains(event.target) && event.target !== entry) return;
    if (this.itemOf(entry)?.isDisabled) return;
    this.remove();
    this.model.select(entry.dataset.option ?? '');
  }

  @Event(`mouseenter ${ENTRY}`)
  handleCheckSubMenu(event: JQuery.TriggeredEvent): void {
    const entry: HTMLElement = event.currentTarget;
    for (const sibling of $(entry).siblings()) this.closeSubmenu(sibling);
    const list = this.renderSubmenu(entry);
    if (list) this.soon(() => this.layout?.placeSubmenu(list, entry));
  }

  @Event(`mouseleave ${ENTRY}`)
  handleHideSubMenu(event: JQuery.TriggeredEvent): void {
    this.closeSubmenu(event.currentTarget);
  }

  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    if (event.key === 'Enter') event.stopPropagation();
    if (event.target.closest('.js-context-menu-subview')) return;
    const entry: HTMLElement | null = event.target.closest(ENTRY);
    if (moveFocusByKey(event, enabledLinks(entry?.parentElement ?? this.$(LIST)[0]), 'vertical') || !entry) return;

    const isChoice = event.key === 'Enter' || event.key === ' ';
    if (isChoice) event.preventDefault();
    if ((isChoice || event.key === 'ArrowRight') && this.itemOf(entry)?.submenu?.length) this.enterSubmenu(entry);
    else if (isChoice) entry.click();
    else if (event.key === 'ArrowLeft') this.closeSubmenu(entry.parentElement?.closest(ENTRY));
  }

  handleClose(event?: KeyboardEvent): void {
    event?.preventDefault();
    this.remove();
  }

  /** Leaves only the attached component. */
  hideMenu(): void {
    this.$el.children(LIST).addClass('context-menu--hidden');
  }

  renderOverlay(): void {
    this.layout?.placeRoot();
  }

  render(): this {
    const { items, subview, subviewPosition } = this.model.toJSON();
    this.$el.html(contextMenuTemplate({ subLevel: 0, isSubviewAvailable: Boolean(subview && subviewPosition) }));
    const list = this.el.lastElementChild as HTMLElement;
    const slot = this.$('.js-context-menu-subview')[0];
    this.fillList(list, items);
    if (slot) this.renderMenuSubview(slot);
    this.layout = new MenuLayout(this.model, list, slot);
    this.soon(() => this.renderOverlay());
    return this;
  }

  /** Renders the menu into the page's container for menus. */
  open(): this {
    $('#context-menu-wrapper').empty().append(this.render().el);
    return this;
  }

  remove(options?: unknown): this {
    if (this.isClosed) return this;
    this.isClosed = true;
    if (openMenu === this) openMenu = undefined;
    for (const release of this.releases) release();
    try {
      this.model.onClose();
    } finally {
      super.remove(options);
    }
    return this;
  }

  private itemOf(entry: HTMLElement): ContextMenuItem | undefined {
    return this.model.getItemByOption(entry.dataset.option ?? '');
  }

  private fillList(list: HTMLElement, items: ContextMenuItem[]): void {
    list.classList.add(`context-menu__box--${this.model.innerOffsets}`);
    list.style.width = `${this.model.width || CONTEXT_MENU_WIDTH.SMALL}px`;
    list.innerHTML = contextMenuItemsTemplate({ items });
  }

  private renderMenuSubview(slot: HTMLElement): void {
    const component = this.model.subview?.component as ComponentType<MenuSubviewProps> | undefined;
    if (!component) return;
    const props = { ...this.model.subview?.props, onOpenFullList: () => this.hideMenu(), onClose: () => this.remove() };
    this.addComponentSubview('subview', { component, props, container: slot });

    // The island renders later than the list, and grows when it is expanded.
    const observer = new ResizeObserver(() => this.renderOverlay());
    observer.observe(slot);
    this.releases.push(() => observer.disconnect());
  }

  /** Gives the new list, still hidden; nothing when the entry has no submenu or shows it already. */
  private renderSubmenu(entry: HTMLElement): HTMLElement | undefined {
    const item = this.itemOf(entry);
    if (!item?.submenu?.length || item.isDisabled || submenuOf(entry)) return undefined;
    entry.insertAdjacentHTML('beforeend', contextMenuTemplate({ subLevel: this.el.childElementCount }));
    const list = entry.lastElementChild as HTMLElement;
    this.fillList(list, item.submenu);
    linkOf(entry).ariaExpanded = 'true';
    return list;
  }

  private enterSubmenu(entry: HTMLElement): void {
    const list = this.renderSubmenu(entry) ?? submenuOf(entry);
    if (list) this.layout?.placeSubmenu(list, entry);
    enabledLinks(list)[0]?.focus();
  }

  private closeSubmenu(entry: Element | null | undefined): void {
    const list = entry && submenuOf(entry);
    if (!list) return;
    if (list.contains(document.activeElement)) linkOf(entry).focus();
    linkOf(entry).ariaExpanded = 'false';
    list.remove();
  }

  /** On the next turn, when the opener has appended the menu and its lists have a size. */
  private soon(step: () => void): void {
    const timer = setTimeout(step);
    this.releases.push(() => clearTimeout(timer));
  }
}
