import { takeFocus } from '../../components/focus';
import type { ChatModel } from '../../records/chats';

function showCount(counter: HTMLElement, count = 0): void {
  counter.hidden = count <= 0;
  counter.textContent = count > 0 ? String(count) : '';
}

/** The two round buttons over the history: down to the newest message, and to the next mention. */
export class ScrollButtons {
  private readonly down: HTMLElement;
  private readonly mention: HTMLElement;
  private readonly list: HTMLElement;

  constructor(area: HTMLElement) {
    this.down = area.querySelector('.js-scroll-down-btn') as HTMLElement;
    this.mention = area.querySelector('.dialog-scroll-down-button--reference') as HTMLElement;
    this.list = area.querySelector('.dialog-chat') as HTMLElement;
  }

  showWayDown(isAwayFromNewest: boolean): void {
    this.show(this.down, isAwayFromNewest);
  }

  showCounts({ attributes: { unreadCount, unreadMentionsCount } }: ChatModel): void {
    showCount(this.down.lastElementChild as HTMLElement, unreadCount);
    showCount(this.mention.lastElementChild as HTMLElement, unreadMentionsCount);
    this.show(this.mention, Boolean(unreadMentionsCount));
  }

  /** A pressed button goes when it has done its work, and leaves the keys to the history. */
  private show(button: HTMLElement, isShown: boolean): void {
    const hadFocus = button === document.activeElement;
    button.hidden = !isShown;
    if (hadFocus && !isShown) takeFocus(this.list, { preventScroll: true });
  }
}
