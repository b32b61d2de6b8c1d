import { takeFocus } from '../../components/focus';
import type { ChatModel } from '../../records/chats';

/** Its name tells the count as well. */
function showCount(button: HTMLElement, label: string | null, count = 0): void {
  const counter = button.lastElementChild as HTMLElement;
  counter.hidden = count <= 0;
  counter.textContent = count > 0 ? String(count) : '';
  button.ariaLabel = count > 0 ? `${label}: ${count}` : label;
}

/** The two round buttons over the history: down to the newest message, and to the next mention. */
export class ScrollButtons {
  private readonly down: HTMLElement;
  private readonly mention: HTMLElement;
  private readonly list: HTMLElement;
  private readonly labels: { down: string | null; mention: string | null };

  constructor(area: HTMLElement) {
    this.down = area.querySelector('.js-scroll-down-btn') as HTMLElement;
    this.mention = area.querySelector('.dialog-scroll-down-button--reference') as HTMLElement;
    this.list = area.querySelector('.dialog-chat') as HTMLElement;
    this.labels = { down: this.down.ariaLabel, mention: this.mention.ariaLabel };
  }

  showWayDown(isAwayFromNewest: boolean): void {
    this.show(this.down, isAwayFromNewest);
  }

  showCounts({ attributes: { unreadCount, unreadMentionsCount } }: ChatModel): void {
    showCount(this.down, this.labels.down, unreadCount);
    showCount(this.mention, this.labels.mention, unreadMentionsCount);
    this.show(this.mention, Boolean(unreadMentionsCount));
  }

  /** A pressed button goes when it has done its work, and leaves the keys to the history. */
  private show(button: HTMLElement, isShown: boolean): void {
    const hadFocus = button === document.activeElement;
    button.hidden = !isShown;
    if (hadFocus && !isShown) takeFocus(this.list, { preventScroll: true });
  }
}
