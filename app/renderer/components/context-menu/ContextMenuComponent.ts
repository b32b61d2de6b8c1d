import $ from 'jquery';
import type { ComponentType } from 'react';
import { Event } from '../../core/mvc';
import { enterFieldAt, isLostToDialog, moveFocusByKey, partInReach, takeFocus, trapFocus } from '../focus';
import { BaseView, claimKey, onWindowResize, View } from '../view';
import type { ContextMenuItem, ContextMenuModel, MenuSubviewProps } from './ContextMenuModel';
import { CONTEXT_MENU_WIDTH } from './constants';
import contextMenuTemplate from './contextMenu.hbs';
import contextMenuItemsTemplate from './contextMenuItems.hbs';
import { MenuLayout } from './MenuLayout';
import type { MenuPlace } from './menuPlacement';
import '../reach/reach.css';
import './contextMenu.css';

const LIST = '.js-context-menu';
const ENTRY = '.js-select-item';
const TARGET_CLASS = 'context-menu-target';

let openMenu: ContextMenuComponent | undefined;

const linkOf = (entry: Element) => entry.firstElementChild as HTMLElement;
const submenuOf = (entry: Element) => entry.querySelector<HTMLElement>(LIST);
const enabledLinks = (list: Element | null | undefined) =>
  [...(list?.children ?? [])].map(linkOf).filter((link) => link.ariaDisabled !== 'true');

/** A menu over the whole page, built anew for every opening. There is one at a time. */
@View({ className: 'context-menu__box', escapeEvent: 'contextMenu' })
export class ContextMenuComponent extends BaseView<ContextMenuModel> {
  declare escapeEvent: string;
  declare private layout: MenuLayout;
  declare private releases: (() => void)[];
  declare private isClosed?: boolean;

  initialize(): void {
    openMenu?.remove();
    openMenu = this;
    this.releases = [
      onWindowResize(() => this.el.isConnected && this.renderOverlay()),
      claimKey('escape', this.escapeEvent, (event) => this.handleClose(event)).release,
      trapFocus(this.el),
      this.followClicks(),
    ];
    if (this.model.isAtCursor) this.markTarget();
  }

  @Event('click')
  @Event('contextmenu')
  handleClick(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    // The path, because the attached component may have redrawn the clicked element away by now.
    const path = event.originalEvent?.composedPath() ?? [event.target];
    if (this.$el.children().is((_index, child) => path.includes(child))) return;
    this.remove();
    // Whoever clicks into a field beside the menu types next.
    if (event.type === 'click') enterFieldAt(event.clientX ?? 0, event.clientY ?? 0);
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
    const entry = this.getTargetEl(event.target);
    // A click in a submenu also passes the entry that holds it.
    if (!entry || entry !== event.currentTarget || submenuOf(entry)?.contains(event.target)) return;
    if (this.itemOf(entry)?.isDisabled) return;
    this.remove();
    this.model.select(entry.dataset.option ?? '');
  }

  /** Not "mouseenter": a menu that opens under a resting pointer would close the submenu that a key has opened. */
  @Event(`mousemove ${ENTRY}`)
  handleCheckSubMenu(event: JQuery.TriggeredEvent): void {
    const entry: HTMLElement = event.currentTarget;
    for (const sibling of $(entry).siblings()) this.closeSubmenu(sibling);
    const list = this.renderSubmenu(entry);
    if (list) this.soon(() => this.renderOverlay(list, entry, true));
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

  @Event('focusout')
  giveWay({ originalEvent }: JQuery.TriggeredEvent): void {
    if (isLostToDialog(originalEvent as FocusEvent)) this.remove();
  }

  handleClose(event?: KeyboardEvent): void {
    event?.preventDefault();
    this.remove();
  }

  /** The entry that holds the element. Outside every entry the menu closes. */
  getTargetEl(element: Element): HTMLElement | undefined {
    const entry = element.closest<HTMLElement>('[data-option]') ?? undefined;
    if (!entry) this.remove();
    return entry;
  }

  /** Leaves only the attached component. */
  hideMenu(): void {
    this.$el.children(LIST).addClass('context-menu--hidden');
  }

  /** In viewport pixels. The anchor of a submenu is its entry; that of the root list is by default the model's. */
  getOffsets(list: HTMLElement, anchor?: Element, isSubmenu = false): MenuPlace {
    return isSubmenu && anchor ? this.layout.getSubmenuOffsets(list, anchor) : this.layout.getRootOffsets(anchor);
  }

  renderOverlay(list = this.layout.rootList, anchor?: Element, isSubmenu = false): void {
    if (list.checkVisibility()) this.layout.showList(list, this.getOffsets(list, anchor, isSubmenu));
    if (!isSubmenu) this.layout.showSlot();
  }

  prepareData() {
    const data = this.model.toJSON();
    const isSubviewAvailable = Boolean(data.subview && data.subviewPosition);
    return { ...data, subLevel: this.el.childElementCount, isSubviewAvailable };
  }

  render(): this {
    this.$el.empty();
    const data = this.prepareData();
    this.$el.html(contextMenuTemplate(data));
    const list = this.el.lastElementChild as HTMLElement;
    const slot = this.$('.js-context-menu-subview')[0];
    this.layout = new MenuLayout(this.model, list, slot);
    this.renderItems(list, data.items);
    if (slot) this.renderMenuSubview(slot);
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

  /** What stays in reach beside an open menu takes its clicks itself. */
  private followClicks(): () => void {
    const closeIfOutside = ({ target }: MouseEvent) => partInReach()?.contains(target as Node) && this.remove();
    // While capturing, so that the click which opened the menu has passed already.
    document.addEventListener('click', closeIfOutside, true);
    return () => document.removeEventListener('click', closeIfOutside, true);
  }

  /** A menu at the mouse lies over its neighbours, too: what it is about must be plain. */
  private markTarget(): void {
    const { $targetEl } = this.model;
    $targetEl.addClass(TARGET_CLASS);
    this.releases.push(() => $targetEl.removeClass(TARGET_CLASS));
  }

  private itemOf(entry: HTMLElement): ContextMenuItem | undefined {
    return this.model.getItemByOption(entry.dataset.option ?? '');
  }

  private setContextMenuStyle(list: HTMLElement): void {
    list.classList.add(`context-menu__box--${this.model.innerOffsets}`);
    list.style.width = `${this.model.width || CONTEXT_MENU_WIDTH.SMALL}px`;
  }

  private renderItems(list: HTMLElement, items: ContextMenuItem[]): void {
    this.setContextMenuStyle(list);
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
    this.renderItems(list, item.submenu);
    linkOf(entry).ariaExpanded = 'true';
    return list;
  }

  private enterSubmenu(entry: HTMLElement): void {
    const list = this.renderSubmenu(entry) ?? submenuOf(entry);
    if (list) this.renderOverlay(list, entry, true);
    takeFocus(enabledLinks(list)[0]);
  }

  private closeSubmenu(entry: Element | null | undefined): void {
    const list = entry && submenuOf(entry);
    if (!list) return;
    // The pointer may have closed it, too, and the arrows go on from here.
    if (list.contains(document.activeElement)) takeFocus(linkOf(entry), { from: list });
    linkOf(entry).ariaExpanded = 'false';
    list.remove();
  }

  /** On the next turn, when the opener has appended the menu and its lists have a size. */
  private soon(step: () => void): void {
    const timer = setTimeout(step);
    this.releases.push(() => clearTimeout(timer));
  }
}
