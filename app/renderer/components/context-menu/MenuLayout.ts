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
    readonly rootList: HTMLElement,
    private readonly slot?: HTMLElement,
  ) {
    this.measureAnchor();
  }

  getRootOffsets(anchor?: Element): MenuPlace {
    const slotHeight = this.measureSlotAbove()?.height;
    return placeRootList({
      size: this.measure(this.rootList, slotHeight === undefined ? 0 : slotHeight + SLOT_GAP),
      anchor: this.measureAnchor(anchor),
      viewport: viewportSize(),
      position: this.model.position,
      pointerX: this.model.cursorPosition?.clientX,
      contentTop: contentTop(),
      slotHeight,
    });
  }

  getSubmenuOffsets(list: HTMLElement, entry: Element): MenuPlace {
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
    return keepInWindow(list, { ...place, top: parent.top + place.top, left: parent.left + place.left });
  }

  getSubviewOffset(listPlace: MenuPlace): MenuPlace {
    const slot = this.measureSlotAbove();
    if (!slot) return listPlace;
    const left = listPlace.left + this.rootList.getBoundingClientRect().width - slot.width;
    return { ...listPlace, top: listPlace.top - slot.height - SLOT_GAP, left };
  }

  showList(list: HTMLElement, place: MenuPlace): void {
    show(list, place);
    if (list === this.rootList) this.slotPlace = this.getSubviewOffset(place);
  }

  /** Once the list is hidden, the attached component stays where it was, for as far as it fits there. */
  showSlot(): void {
    if (this.slot && this.slotPlace) show(this.slot, keepInWindow(this.slot, this.slotPlace));
  }

  private measureSlotAbove(): DOMRect | undefined {
    return this.model.subviewPosition === SUBVIEW_POSITION.TOP ? this.slot?.getBoundingClientRect() : undefined;
  }

  /** A list that is too long for the window scrolls. */
  private measure(list: HTMLElement, reservedHeight = 0): DOMRect {
    list.style.maxHeight = `${viewportSize().height - contentTop() - reservedHeight - WINDOW_MARGINS_PX}px`;
    return list.getBoundingClientRect();
  }

  /** An anchor that is redrawn, or shown only under the pointer, counts where it was seen last. */
  private measureAnchor(element: Element | undefined = this.model.$targetEl[0]): DOMRect {
    const { isAtCursor, isAtStart, cursorPosition, width } = this.model;
    // As wide as the list, which then begins there.
    if (isAtCursor) this.anchor = new DOMRect(cursorPosition?.clientX, cursorPosition?.clientY, width);
    else if (element?.checkVisibility()) this.anchor = element.getBoundingClientRect();
    if (isAtStart) this.anchor.width = width;
    return this.anchor;
  }
}
