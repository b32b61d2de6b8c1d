import type { MessageDayModel } from '../../records/messages';
import { dayTitle } from '../blocks/ChatBlockView';
import type { SeenRow } from '../scrolling/ScrollPosition';

const SHOWN_FOR_MS = 5000;
/** Its own height, and its distance from the top. */
const COVERED_PX = 36;

/** Names the day at the top of the view while the user scrolls. */
export class DateChip {
  private day?: unknown;
  private timer?: number;

  constructor(private readonly el: HTMLElement) {}

  show(firstInSight: SeenRow | undefined): void {
    const day = firstInSight?.place[0] as MessageDayModel | undefined;
    if (!day || this.wouldCoverTitle()) {
      this.hide();
      return;
    }
    if (day !== this.day) this.el.textContent = dayTitle(day);
    this.day = day;
    this.el.hidden = false;
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => this.hide(), SHOWN_FOR_MS);
  }

  /** The view has moved by itself, perhaps to another day. */
  checkDay(firstInSight: SeenRow | undefined): void {
    if (firstInSight?.place[0] !== this.day) this.hide();
  }

  hide(): void {
    if (!this.day) return;
    clearTimeout(this.timer);
    this.day = undefined;
    this.el.hidden = true;
    this.el.textContent = '';
  }

  /** A day's own title, as it passes. */
  private wouldCoverTitle(): boolean {
    const area = this.el.parentElement;
    const top = area?.getBoundingClientRect().top ?? 0;
    return [...(area?.querySelectorAll('.chat-block__day-item') ?? [])].some((title) => {
      const box = title.getBoundingClientRect();
      return box.bottom > top && box.top < top + COVERED_PX;
    });
  }
}
