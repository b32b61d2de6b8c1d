import type { MessageDayModel } from '../../records/messages';
import { dayTitle } from '../blocks/ChatBlockView';
import type { SeenRow } from '../scrolling/ScrollPosition';

const SHOWN_FOR_MS = 5000;

/** Names the day at the top of the view while the user scrolls. */
export class DateChip {
  private day?: unknown;
  private timer?: number;

  constructor(private readonly el: HTMLElement) {}

  show(firstInSight: SeenRow | undefined): void {
    const day = firstInSight?.place[0] as MessageDayModel | undefined;
    const title = firstInSight?.el.closest('.chat-block')?.querySelector('.chat-block__day-item');
    const viewTop = this.el.parentElement?.getBoundingClientRect().top ?? 0;
    // It would only cover the day's own title.
    if (!day || !title || title.getBoundingClientRect().bottom > viewTop) {
      this.hide();
      return;
    }
    if (day !== this.day) this.el.textContent = dayTitle(day);
    this.day = day;
    this.el.hidden = false;
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => this.hide(), SHOWN_FOR_MS);
  }

  hide(): void {
    if (!this.day) return;
    clearTimeout(this.timer);
    this.day = undefined;
    this.el.hidden = true;
    this.el.textContent = '';
  }
}
