/*
 * Listeners on the document turn pointer and focus changes into one current target. A change of
 * target cancels whatever is pending or shown and starts a new delay, after which the tooltip is
 * built, appended, measured and placed. Showing leaves behind a function that undoes all it did,
 * and hiding clears the timer and runs that function.
 */
import { ONE_SECOND_DURATION_INTERVAL, TOOLTIP_DATA_ATTR, TOOLTIP_NAME } from '../../core/consts';
import { getArrowTooltipOffsetX, safeHref, trueAddress } from '../../core/helpers';
import { viewportSize } from '../view';
import './tooltip.css';

const GAP_PX = 8;
const ROOM_BELOW_PX = 50;
const WINDOW_MARGIN_PX = 20;
const TARGETS = `[${TOOLTIP_DATA_ATTR}], a[href][target="_blank"]`;

function textOf(target: Element): string | null {
  const address = safeHref(target.getAttribute('href'));
  // Even an empty attribute wins over the link's address, since `??` passes over null only. The
  // empty text then keeps the tooltip from showing.
  return target.getAttribute(TOOLTIP_DATA_ATTR) ?? (address && trueAddress(address));
}

function createTooltip(target: Element): HTMLElement {
  const tooltip = document.createElement('div');
  tooltip.id = 'hover-tooltip';
  tooltip.role = 'tooltip';
  tooltip.className = `ui-tooltip ${TOOLTIP_NAME}-box`;
  tooltip.textContent = textOf(target);
  // The first class on the target that begins with the tooltip's name is copied, which lets a
  // target choose the look.
  const look = [...target.classList].find((name) => name.startsWith(TOOLTIP_NAME));
  if (look) tooltip.classList.add(look);
  return tooltip;
}

function place(tooltip: HTMLElement, target: Element, pointer?: MouseEvent): void {
  const box = target.getBoundingClientRect();
  const { width, height } = tooltip.getBoundingClientRect();
  const viewport = viewportSize();
  // In a window 600 high, a target from 540 to 560 takes a tooltip of height 30 below it, as 560 +
  // 8 + 30 is 598. One of height 40 would reach 608, so it goes above, at 540 - 8 - 40 = 492.
  const isBelow = box.top + ROOM_BELOW_PX <= viewport.height && box.bottom + GAP_PX + height <= viewport.height;
  // Lines up with the target's left edge unless it would run off the right: in a window 800 wide,
  // a tooltip of width 200 at 650 moves to 580. A negative result becomes 0 below.
  const left = box.left + width > viewport.width ? viewport.width - width - WINDOW_MARGIN_PX : box.left;
  tooltip.style.left = `${Math.max(0, left)}px`;
  tooltip.style.top = `${Math.max(0, isBelow ? box.bottom + GAP_PX : box.top - GAP_PX - height)}px`;

  // Keyboard focus brings no pointer position, so the tooltip gets no arrow.
  if (!pointer) return;
  tooltip.classList.add(`${TOOLTIP_NAME}-arrow-${isBelow ? 'up' : 'down'}`);
  // Within a line of text, the event's own offset counts from the line's beginning.
  const { clientX } = pointer;
  const arrowLeft = getArrowTooltipOffsetX({ clientX, offsetX: clientX - box.left }, box, width);
  tooltip.style.setProperty('--arrow-left', `${arrowLeft}px`);
}

/**
 * Shows the text of "data-melbo-title" for the element on which the pointer or the keyboard focus rests. An outside link
 * without one tells where it leads.
 */
class HoverTooltips {
  private listeners?: AbortController;
  private target?: Element;
  private timer?: number;
  private takeAway?: () => void;

  enable(): void {
    // A second call would otherwise register every listener twice and lose the first controller.
    if (this.listeners) return;
    this.listeners = new AbortController();
    // One abort takes off all the listeners. Capturing at the document lets them run even when an
    // element further down stops the event.
    const options = { signal: this.listeners.signal, capture: true, passive: true };
    document.addEventListener('mouseover', (event) => this.follow(event.target, event), options);
    // `relatedTarget` is null when the pointer leaves the window. Moves between elements are left
    // to `mouseover`.
    document.addEventListener('mouseout', (event) => !event.relatedTarget && this.follow(null), options);
    document.addEventListener('focusin', (event) => this.followFocus(event.target), options);
    document.addEventListener('focusout', (event) => event.target === this.target && this.follow(null), options);
    // Hiding keeps the current target, so after a press, key or scroll the tooltip stays away
    // until the target changes.
    for (const type of ['mousedown', 'keydown', 'wheel']) document.addEventListener(type, () => this.hide(), options);
  }

  /** Also drops a tooltip that is open. */
  disable(): void {
    this.listeners?.abort();
    this.listeners = undefined;
    this.follow(null);
  }

  private followFocus(focused: EventTarget | null): void {
    // Focus from a mouse click usually doesn't match `:focus-visible`, so clicking a button
    // doesn't call up its tooltip.
    if (focused instanceof Element && focused.matches(':focus-visible')) this.follow(focused);
  }

  private follow(element: EventTarget | null, pointer?: MouseEvent): void {
    const target = (element instanceof Element && element.closest(TARGETS)) || undefined;
    // `closest` finds the same target for all its children, so moving among them neither restarts
    // the delay nor closes the tooltip.
    if (target === this.target) return;
    this.hide();
    this.target = target;
    if (target) this.timer = window.setTimeout(() => this.show(target, pointer), ONE_SECOND_DURATION_INTERVAL);
  }

  private show(target: Element, pointer?: MouseEvent): void {
    // The element may have been removed, hidden or stripped of its text during the delay.
    if (!target.checkVisibility() || !textOf(target)) return;
    const tooltip = createTooltip(target);
    document.body.append(tooltip);
    place(tooltip, target, pointer);

    // A description the element already has is left alone, and only one set here is taken off
    // again.
    const describesTarget = !target.hasAttribute('aria-describedby');
    if (describesTarget) target.setAttribute('aria-describedby', tooltip.id);
    // An element that is redrawn or hidden under the pointer sends no event of its own.
    const observer = new ResizeObserver(() => !target.checkVisibility() && this.hide());
    observer.observe(target);

    this.takeAway = () => {
      observer.disconnect();
      tooltip.remove();
      if (describesTarget) target.removeAttribute('aria-describedby');
    };
  }

  /**
   * Works in either phase: before showing there is just a timer to clear, afterwards a tooltip to
   * take away. Repeated calls do nothing more.
   */
  private hide(): void {
    clearTimeout(this.timer);
    this.takeAway?.();
    this.takeAway = undefined;
  }
}

export const hoverTooltips = new HoverTooltips();
