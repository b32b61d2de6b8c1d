/*
 * Keeps at most one opened tooltip in the page's container. Opening one removes its predecessor,
 * renders the markup and appends it. Measuring and placing follow in a later task, and again
 * whenever the window is resized. Timeout, closing and replacement all end in the same removal,
 * which stops the timers and the resize subscription.
 */
import $ from 'jquery';
import { VISIBILITY_TOOLTIP } from '../../core/consts';
import { BaseView, contentTop, onWindowResize, View, viewportSize } from '../view';
import { placeTooltip } from './placeTooltip';
import infoTooltipTemplate from './TooltipComponent.hbs';
import { INFO_TOOLTIP_POSITION, type TooltipModel } from './TooltipModel';
import './tooltip.css';

const modifier = (value: string) => `info-tooltip-wrapper--${value}`;

let openTooltip: TooltipComponent | undefined;

/** A short note next to a target, which goes by itself unless it is permanent. */
@View({ className: 'info-tooltip-wrapper', attributes: { role: 'status' } })
export class TooltipComponent extends BaseView<TooltipModel> {
  /**
   * `declare` creates no field, so nothing resets what `initialize` has set, should it run during
   * the base constructor.
   */
  declare state: number;
  declare private stopFollowingResize: () => void;
  declare private placementTimer?: number;
  declare private removalTimer?: number;

  initialize(): void {
    this.state = VISIBILITY_TOOLTIP.VISIBLE;
    this.stopFollowingResize = onWindowResize(() => this.renderOverlay());
    this.listenTo(this.model, 'destroy', () => this.remove());
  }

  /** Also marks the element with the side that it takes. */
  getOffsets(): { top: number; left: number } {
    const { $targetEl, position, offsetTop, offsetLeft } = this.model.attributes;
    // A missing or empty `$targetEl` gives no rectangle. The tooltip is then centred, and the zero
    // rectangle passed below isn't read.
    const target: DOMRect | undefined = $targetEl?.[0]?.getBoundingClientRect();
    const { top, left, side } = placeTooltip({
      position: target ? position : INFO_TOOLTIP_POSITION.CENTER,
      target: target ?? new DOMRect(),
      size: this.el.getBoundingClientRect(),
      viewport: viewportSize(),
      contentTop: contentTop(),
      offsetTop,
      offsetLeft,
    });
    // All side classes go first, since a resize can flip the tooltip and would otherwise leave two
    // of them on it.
    this.$el.removeClass(Object.values(INFO_TOOLTIP_POSITION).map(modifier)).addClass(modifier(side));
    return { top, left };
  }

  toggleTooltip(state: number | boolean = !this.state): void {
    this.state = state ? VISIBILITY_TOOLTIP.VISIBLE : VISIBILITY_TOOLTIP.HIDDEN;
    this.el.hidden = !state;
    // Placed only after `hidden` is lifted, because an element that isn't displayed measures zero.
    if (state) this.renderOverlay();
  }

  renderOverlay(): void {
    this.$el.css({ ...this.getOffsets(), visibility: 'visible' });
  }

  render(): this {
    const { theme, position, className = '', isPermanent, timeout } = this.model.attributes;
    this.$el
      .html(infoTooltipTemplate(this.model.attributes))
      .addClass(`${modifier(theme)} ${modifier(position)} ${className}`);
    // Rendering again restarts the countdown. Otherwise the earlier timer would still remove the
    // tooltip at its old deadline.
    this.stopTimers();
    // Waits for a later task, because `open` appends the element only after this method returns,
    // and a detached element has no size.
    this.placementTimer = window.setTimeout(() => this.renderOverlay());
    if (!isPermanent) this.removalTimer = window.setTimeout(() => this.remove(), timeout);
    return this;
  }

  /** Renders the tooltip into the page's container, in place of the one shown there. */
  open(): this {
    // Emptying the container alone would leave the predecessor's timers and resize subscription
    // running. The check keeps a tooltip that is opened twice from removing itself.
    if (openTooltip !== this) openTooltip?.remove();
    openTooltip = this;
    $('#tooltip-wrapper').empty().append(this.render().el);
    return this;
  }

  /**
   * Closes by way of the model, whose destroy event makes the listener from `initialize` remove
   * the view.
   */
  handleClose(): void {
    this.model.destroy();
  }

  remove(options?: unknown): this {
    // A tooltip that has already been replaced must not clear the reference to its successor.
    if (openTooltip === this) openTooltip = undefined;
    this.stopTimers();
    this.stopFollowingResize();
    return super.remove(options);
  }

  private stopTimers(): void {
    clearTimeout(this.placementTimer);
    clearTimeout(this.removalTimer);
  }
}
