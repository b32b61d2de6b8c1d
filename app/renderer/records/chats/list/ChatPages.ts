import { offlineManager } from '../../../connection/offline';
import { asRecord } from '../../../connection/session';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import { CHAT_RENDER_DIRECTION } from '../../../core/consts';
import { listOfAnswer, PagedCollection, type PageOptions } from '../../living';
import { logFailure } from '../following/oneAtATime';
import type { ChatAttributes } from '../record/attributes';
import type { ChatModel } from '../record/ChatModel';
import { withPeopleNews } from '../record/peopleNews';

export const chatPagePath = (page: number): string => `/user/history/${page}`;

/** The paging of the chat list. It knows how far it has come, also after the first pages were merged again. */
export abstract class ChatPages extends PagedCollection<ChatModel> {
  isChatsLoaded = false;
  isReachedToEnd = false;
  /** The rooms that have left the loaded pages. As many that are not loaded have moved up onto these pages. */
  protected readonly leavers = new Set<unknown>();
  private loadedPages = 0;
  private pageLength = 1;

  url = (): string => chatPagePath(this.page);

  fetch(options: PageOptions = {}): JQueryXHR {
    const { page, length } = this;
    const fetchOptions: PageOptions = {
      validate: true,
      failed: () => offlineManager.handleSidebar(length),
      ...options,
      success: (...outcome) => {
        const entries = listOfAnswer(outcome[1]);
        this.loadedPages = Math.max(this.loadedPages, page);
        this.pageLength = Math.max(this.pageLength, entries.length);
        if (entries.length === 0) this.isReachedToEnd = true;
        this.handlePage(entries);
        options.success?.(...outcome);
      },
    };
    return super.fetch(withPeopleNews(fetchOptions));
  }

  parse(answer: unknown): object[] {
    this.isChatsLoaded = true;
    eventBus.trigger(APP_EVENTS.MISSED_MESSAGE, Number(asRecord(asRecord(answer).data).totalUnreadCount) || 0);
    channel('chats-channel').trigger('isLoaded');
    return listOfAnswer(answer);
  }

  /**
   * Only the first `count` chats have stayed. The last page of theirs comes once more: some of them may be none of the
   * server's, and so many others have never been loaded.
   */
  protected pageOnBelow(count: number): void {
    this.loadedPages = Math.min(this.loadedPages, Math.max(0, Math.floor(count / this.pageLength) - 1));
    this.isReachedToEnd = false;
  }

  /** Answers whether a page with chats has come: the screen then asks again while the end is in sight. */
  async fetchNextPageChats(): Promise<boolean> {
    if (this.isFetching || this.isReachedToEnd) return false;
    this.loadedPages = Math.max(0, this.loadedPages - Math.ceil(this.leavers.size / this.pageLength));
    this.leavers.clear();
    return Boolean((await this.mergePage(this.loadedPages + 1))?.length);
  }

  /** The page's entries; nothing when it did not come. */
  protected async mergePage(page: number): Promise<ChatAttributes[] | undefined> {
    this.page = page;
    try {
      return listOfAnswer(await this.fetch({ remove: false, direction: CHAT_RENDER_DIRECTION.APPEND }));
    } catch (failure) {
      logFailure(`Page ${page} of the chats could not be loaded`, failure as Error);
    }
  }

  /** Runs when a page has been merged. */
  protected abstract handlePage(entries: ChatAttributes[]): void;
}
