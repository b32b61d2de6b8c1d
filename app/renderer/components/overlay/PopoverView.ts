/*
 * Places a child view above an anchor element, lined up with the anchor's right edge. render puts
 * the child in and measures it a moment later; show measures again, since the position is derived
 * from the child's size. isVisible changes at once, before a fade has ended, so a repeated show or
 * hide does nothing.
 */
import { BasePopupView } from '../popup';
import { contentTop, View } from '../view';
import './overlay.css';

interface PopoverOptions {
  subview: { el: HTMLElement; render(): unknown; onShow(): void; remove(): unknown };
  position?: string;
  /** Pixels between the popover's right edge and the anchor's. */
  padding?: number;
}

/** Shows one child view just above an anchor. Rendered once, then shown and hidden any number of times. */
@View({ className: 'popover js-popover' })
export class PopoverView extends BasePopupView<undefined, PopoverOptions> {
  declare isVisible: boolean;
  declare width: number;
  declare height: number;
  declare private measureTimer?: number;

  initialize(): void {
    super.initialize();
    this.subviews = [this.options.subview];
    this.isVisible = false;
    this.width = 0;
    this.height = 0;
    this.$el.hide();
  }

  getPosition(anchor: Element): { left: number; top: number } {
    const { position = 'left', padding = 0 } = this.options;
    if (position !== 'left') return { left: 0, top: 0 };
    // With the anchor's right edge at 300 and its top at 400, no scrolling, a child of 120 by 150
    // and a padding of 10, the result is left 170, top 250.
    const { right, top } = anchor.getBoundingClientRect();
    return {
      left: Math.round(right + window.scrollX - this.width - padding),
      top: Math.round(top + window.scrollY - this.height),
    };
  }

  show(anchor: Element, duration = 0): void {
    if (this.isVisible) return;
    this.isVisible = true;
    this.options.subview.onShow();
    // The room between the content's top and the anchor. The limit must be set before measuring,
    // or a tall child would be placed by a height it no longer has.
    this.options.subview.el.style.maxHeight = `${anchor.getBoundingClientRect().top - contentTop()}px`;
    this.getSubviewSize();
    // Ends a running fade-out first, which would otherwise hide the popover after it is shown
    // again.
    this.$el.stop(true, true).css(this.getPosition(anchor));
    if (duration > 0) this.$el.fadeIn(duration);
    else this.$el.show();
  }

  hide(duration = 0): void {
    if (!this.isVisible) return;
    this.isVisible = false;
    this.$el.stop(true, true);
    if (duration > 0) this.$el.fadeOut(duration);
    else this.$el.hide();
  }

  /** A hidden child has no size, so the popover is laid out for the moment of measuring. */
  getSubviewSize(): void {
    const { display } = this.el.style;
    this.el.style.display = '';
    this.width = this.options.subview.el.offsetWidth;
    this.height = this.options.subview.el.offsetHeight;
    this.el.style.display = display;
  }

  render(): this {
    const { subview } = this.options;
    subview.render();
    this.el.replaceChildren(subview.el);
    clearTimeout(this.measureTimer);
    // Gives the caller time to put the popover in the document; outside it, the sizes would be 0.
    this.measureTimer = window.setTimeout(() => this.getSubviewSize());
    return this;
  }

  remove(options?: unknown): this {
    clearTimeout(this.measureTimer);
    this.$el.stop(true);
    return super.remove(options);
  }
}
