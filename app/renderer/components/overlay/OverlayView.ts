import $ from 'jquery';
import { Event } from '../../core/mvc';
import { holeOver } from '../reach';
import { BaseView, claimKey, contentTop, keepInside, View, viewportSize } from '../view';
import overlayContainerTemplate from './OverlayView.hbs';
import '../reach/reach.css';
import './overlay.css';

export interface OverlayPlacement {
  /** The anchor's rectangle. */
  bounds: { top: number };
  left: number;
  /** A CSS length by which the panel is shifted down. */
  top?: string;
  /** "top" opens upwards. */
  position?: string;
  minWidth?: string;
  /** Clicks on this element reach it and leave the overlay open. */
  keyElem?: Element | null;
}

let shownOverlay: OverlayView | undefined;

/** A clear layer over the page that carries one floating panel. There is one at a time. */
@View({ className: 'overlay-container_box', escapeEvent: 'overlayView' })
export class OverlayView extends BaseView<
  undefined,
  { $elContainer: JQuery | HTMLElement; options: OverlayPlacement }
> {
  declare escapeEvent: string;
  declare private releaseEscape: () => void;
  declare private placementTimer?: number;

  initialize(): void {
    this.hideContainer = this.hideContainer.bind(this);
    this.releaseEscape = claimKey('escape', this.escapeEvent, (event) => this.handleClose(event)).release;
  }

  @Event('click')
  onClick(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    if (event.target.closest('.overlay-container_backdrop')) this.remove();
  }

  handleClose(event?: KeyboardEvent): void {
    event?.preventDefault();
    this.remove();
  }

  hideContainer(event: MouseEvent): void {
    const { keyElem } = this.options.options;
    const isInside = event.composedPath().some((target) => target === this.el || target === keyElem);
    if (!isInside) this.remove();
  }

  renderContainer(): void {
    const { bounds, left, top = '0px', position, minWidth = '', keyElem } = this.options.options;
    const $box = this.$('.overlay-container_box--component')
      .append(this.options.$elContainer)
      .css({ top: bounds.top, left, transform: `translateY(${top})`, 'pointer-events': 'auto', 'min-width': minWidth });
    if (keyElem) this.$('.overlay-container_backdrop').css('clip-path', holeOver(keyElem.getBoundingClientRect()));

    if (position === 'top') {
      $box.css('visibility', 'hidden');
      this.placementTimer = window.setTimeout(() => {
        $box.css({ top: bounds.top - ($box.children().outerHeight() ?? 0), visibility: 'visible' });
        this.finishPlacement($box);
      });
    } else {
      this.finishPlacement($box);
    }
    // While capturing, so that the click which opened the overlay has passed already.
    document.addEventListener('click', this.hideContainer, true);
  }

  renderOverlay(): void {
    if (shownOverlay !== this) shownOverlay?.remove();
    shownOverlay = this;
    $('#overlay-container').append(this.render().el);
    this.renderContainer();
  }

  render(): this {
    $(this.options.$elContainer).detach();
    this.$el.html(overlayContainerTemplate());
    return this;
  }

  remove(options?: unknown): this {
    if (shownOverlay === this) shownOverlay = undefined;
    clearTimeout(this.placementTimer);
    this.releaseEscape();
    document.removeEventListener('click', this.hideContainer, true);
    return super.remove(options);
  }

  /** Moves a panel that sticks out back into the window, and announces that it can be seen. */
  private finishPlacement($box: JQuery): void {
    const box = $box[0]?.getBoundingClientRect();
    if (!box) return;
    const { width, height } = viewportSize();
    $box.css({
      top: Number.parseFloat($box.css('top')) + keepInside(box.top, box.height, height, contentTop()) - box.top,
      left: keepInside(box.left, box.width, width),
    });
    this.trigger('placed');
  }
}
