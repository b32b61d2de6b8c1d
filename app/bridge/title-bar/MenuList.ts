import type { PageMenuItem } from '../../runtime/api/page';
import { acceleratorLabel } from './acceleratorLabel';
import { part } from './part';

const ROLES = { normal: 'menuitem', checkbox: 'menuitemcheckbox', radio: 'menuitemradio' };
const CHECK_MARK = '<svg viewBox="0 0 12 12" aria-hidden="true"><path d="m2 6.5 2.75 2.75L10 3.25"/></svg>';

/** One open list of the menu bar. Pointer and arrows move the same highlight. */
export class MenuList {
  readonly element = part('div', 'ui-menu title-menu__list');
  private readonly usableRows: HTMLElement[] = [];
  private current: HTMLElement | undefined;

  constructor(
    { label, submenu = [] }: PageMenuItem,
    private readonly platform: string,
    private readonly choose: (item: PageMenuItem) => void,
  ) {
    Object.assign(this.element, { role: 'menu', ariaLabel: label });
    this.element.append(...submenu.map((item) => this.createRow(item)));
    this.element.addEventListener('mouseleave', () => this.pointAt(undefined));
  }

  /** Goes round at the ends. */
  step(offset: 1 | -1): void {
    const place = this.current ? this.usableRows.indexOf(this.current) + offset : Math.min(offset, 0);
    this.jumpTo(place % this.usableRows.length);
  }

  /** Negative places count from the end. */
  jumpTo(place: number): void {
    this.pointAt(this.usableRows.at(place));
    this.current?.scrollIntoView({ block: 'nearest' });
  }

  get currentKey(): string | undefined {
    return this.current?.dataset.key;
  }

  /** Points at nothing when the item is gone: Enter must not choose its neighbour. */
  returnTo(key: string | undefined): void {
    this.pointAt(this.usableRows.find((row) => row.dataset.key === key));
    this.current?.scrollIntoView({ block: 'nearest' });
  }

  chooseCurrent(): void {
    this.current?.click();
  }

  private pointAt(row: HTMLElement | undefined): void {
    this.current?.removeAttribute('aria-current');
    this.current = row;
    row?.setAttribute('aria-current', 'true');
  }

  private createRow(item: PageMenuItem): HTMLElement {
    if (item.type === 'separator') return Object.assign(part('div', 'title-menu__separator'), { role: 'separator' });
    const mark = part('div', 'title-menu__mark');
    if (item.checked) mark.innerHTML = CHECK_MARK;
    const row = part('div', 'ui-menu-item title-menu__item', mark, part('div', 'title-menu__label', item.label));
    row.role = ROLES[item.type];
    row.dataset.key = item.key;
    if (item.type !== 'normal') row.ariaChecked = String(item.checked);
    if (item.accelerator) {
      row.append(part('div', 'title-menu__accelerator', acceleratorLabel(item.accelerator, this.platform)));
    }
    // Not "mouseenter": a list that opens under a resting pointer would take the highlight from the keyboard.
    row.addEventListener('mousemove', () => this.pointAt(item.enabled ? row : undefined));
    if (item.enabled) {
      row.addEventListener('click', () => this.choose(item));
      this.usableRows.push(row);
    } else {
      row.ariaDisabled = 'true';
    }
    return row;
  }
}
