import { contentTop, keepInside, viewportSize } from '../view';
import type { ContextMenuModel } from './ContextMenuModel';
import { INNER_OFFSETS, SUBVIEW_POSITION } from './constants';
import { type MenuPlace, placeRootList, placeSubmenu, SLOT_GAP } from './menuPlacement';

/** What a list that is as tall as the window leaves free above and below, together. */
const WINDOW_MARGINS_PX = 10;

function show(element: HTMLElement, { top, left, arrowPosition }: MenuPlace): void {
  // Every value is written anew: nothing of an earlier place may survive a resize.
  Object.assign(element.style, { top: `${top}px`, left: `${left}px`, borderRadius: '', visibility: 'visible' });
  element.style.setProperty(arrowPosition, '0');
}

function keepInWindow(element: HTMLElement, place: MenuPlace): MenuPlace {
  const viewport = viewportSize();
  const { width, height } = element.getBoundingClientRect();
  const top = keepInside(place.top, height, viewport.height, contentTop());
  return { ...place, top, left: keepInside(place.left, width, viewport.width) };
}

/** Measures the lists of one menu and puts them in place. All of them stand in viewport pixels. */
export class MenuLayout {
  private anchor = new DOMRect();
  private slotPlace?: MenuPlace;

  constructor(
    private readonly model: ContextMenuModel,
    private readonly rootList: HTMLElement,
    private readonly slot?: HTMLElement,
  ) {
    this.measureAnchor();
  }

  placeRoot(): void {
    if (this.rootList.checkVisibility()) this.placeRootList();
    if (this.slot && this.slotPlace) show(this.slot, keepInWindow(this.slot, this.slotPlace));
  }

  placeSubmenu(list: HTMLElement, entry: Element): void {
    const parent = (entry.parentElement ?? this.rootList).getBoundingClientRect();
    const place = placeSubmenu({
      size: this.measure(list),
      anchor: entry.getBoundingClientRect(),
      parent,
      viewport: viewportSize(),
      hasInnerOffsets: this.model.innerOffsets !== INNER_OFFSETS.DEFAULT,
      isFirst: !entry.previousElementSibling,
      isLast: !entry.nextElementSibling,
    });
    show(list, keepInWindow(list, { ...place, top: parent.top + place.top, left: parent.left + place.left }));
  }

  private placeRootList(): void {
    const slot = this.model.subviewPosition === SUBVIEW_POSITION.TOP ? this.slot?.getBoundingClientRect() : undefined;
    const size = this.measure(this.rootList, slot ? slot.height + SLOT_GAP : 0);
    const place = placeRootList({
      size,
      anchor: this.measureAnchor(),
      viewport: viewportSize(),
      position: this.model.position,
      pointerX: this.model.cursorPosition?.clientX,
      contentTop: contentTop(),
      slotHeight: slot?.height,
    });
    show(this.rootList, place);
    this.slotPlace = slot
      ? { ...place, top: place.top - slot.height - SLOT_GAP, left: place.left + size.width - slot.width }
      : place;
  }

  /** A list that is too long for the window scrolls. */
  private measure(list: HTMLElement, reservedHeight = 0): DOMRect {
    list.style.maxHeight = `${viewportSize().height - contentTop() - reservedHeight - WINDOW_MARGINS_PX}px`;
    return list.getBoundingClientRect();
  }

  /** An anchor that is redrawn, or shown only under the pointer, counts where it was seen last. */
  private measureAnchor(): DOMRect {
    const element = this.model.$targetEl[0];
    if (element?.checkVisibility()) this.anchor = element.getBoundingClientRect();
    return this.anchor;
  }
}
