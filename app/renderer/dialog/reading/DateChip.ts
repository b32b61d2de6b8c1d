import type { MessageDayModel } from '../../records/messages';
import { dayTitle } from '../blocks/ChatBlockView';
import { piecesOf } from '../scrolling/places';
import type { SeenRow } from '../scrolling/ScrollPosition';

const SHOWN_FOR_MS = 5000;
/** Its own height, and its distance from the top. */
const COVERED_PX = 36;

/** Right below the day's own title. */
const beginsDay = ({ place: [day, block], isFirstOfBlock }: SeenRow) =>
  isFirstOfBlock && day !== undefined && piecesOf(day)?.[0] === block;

/** Names the day at the top of the view while the user scrolls. */
export class DateChip {
  private day?: unknown;
  private timer?: number;

  constructor(private readonly el: HTMLElement) {}

  show(seen: SeenRow[]): void {
    const day = seen[0]?.place[0] as MessageDayModel | undefined;
    if (!day || (seen.some(beginsDay) && this.wouldCoverTitle())) {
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
