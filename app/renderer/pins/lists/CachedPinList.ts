import type { InfiniteData, QueryKey } from '@tanstack/react-query';
import { loggable } from '../../connection/logging';
import { queryClient } from '../../connection/query';
import { log } from '../../core/logging';
import type { MessageRecord, Page } from '../../records/messages';

type Pages<Entry> = InfiniteData<Page<Entry>, unknown>;

export const entriesOf = <Entry>(data: Pages<Entry> | undefined) => data?.pages.flatMap(({ list }) => list) ?? [];

export const totalOf = (data: Pages<unknown> | undefined) => data?.pages[0]?.totalCount ?? 0;

/**
 * One chat's pins in the query cache. What is loaded is always the head of the server's list, newest first.
 * Changes take turns, and wait for a read that is under way. That read may or may not know of the change, so each
 * is harmless when applied twice; one that cannot be placed for certain reads the list again.
 */
export abstract class CachedPinList<Entry extends { _id: string; created: number }> {
  /** Sets the registrations of this list's handlers apart from the other list's. */
  abstract readonly handlerPrefix: string;
  protected abstract readonly queryKey: QueryKey;
  private turns = Promise.resolve();
  private isCatchingUp = false;

  constructor(readonly roomId: string) {}

  get entries(): Entry[] {
    return entriesOf(this.data);
  }

  get total(): number {
    return totalOf(this.data);
  }

  get hasMore(): boolean {
    return this.entries.length < this.total;
  }

  abstract handlePinned(ids: string[]): void;
  abstract handleUnpinned(ids: string[]): void;
  abstract handleUnpinnedAll(): void;

  handleEdited(records: MessageRecord[]): void {
    const byId = new Map(records.map((record) => [record._id, record]));
    this.replaceEach((entry) => {
      const record = byId.get(entry._id);
      return record ? this.edited(entry, record) : entry;
    });
  }

  /** The events of an outage are gone. */
  catchUp(): void {
    if (this.isCatchingUp) return;
    this.isCatchingUp = true;
    void this.inTurn(() => {
      this.isCatchingUp = false;
      return this.readAgain();
    });
  }

  /** A live change leaves the last page short of the server's. That page is read again, so that nothing is skipped. */
  loadMore(): Promise<void> {
    return this.inTurn(async () => {
      const last = this.data?.pages.at(-1);
      if (!last || !this.hasMore) return;
      const isFilledUp = last.list.length < last.size && (await this.takePage(last.page));
      if (!isFilledUp && last.page * last.size < last.totalCount) await this.takePage(last.page + 1);
    });
  }

  protected abstract readPage(page: number): Promise<Page<Entry>>;
  protected abstract toPages(entries: Entry[], total: number): Page<Entry>[];
  protected abstract edited(entry: Entry, record: MessageRecord): Entry;

  protected get data(): Pages<Entry> | undefined {
    return queryClient.getQueryData(this.queryKey);
  }

  /** A list that waits to be read again must not be written: that would make it count as fresh. */
  protected get isCurrent(): boolean {
    return Boolean(this.data) && !queryClient.getQueryState(this.queryKey)?.isInvalidated;
  }

  protected inTurn(change: () => unknown): Promise<void> {
    this.turns = this.turns
      .then(() => this.untilRead())
      .then(async () => void (await change()))
      .catch((error) => log.error('[pins] Failed to update the pinned messages', loggable(error)));
    return this.turns;
  }

  /** At once where it is shown, else at its next showing. */
  protected readAgain(): Promise<void> {
    return queryClient.invalidateQueries({ queryKey: this.queryKey, exact: true });
  }

  protected async add(ids: string[], fetchEntry: (id: string) => Promise<Entry | undefined>): Promise<void> {
    const [id, ...others] = ids;
    const isWorthFetching = id && others.length === 0 && this.isCurrent && this.total > 0;
    const entry = isWorthFetching ? await fetchEntry(id).catch(() => undefined) : undefined;
    await this.untilRead();
    if (!entry || !this.isCurrent) return this.readAgain();

    const { entries, total } = this;
    const rest = entries.filter(({ _id }) => _id !== entry._id);
    const isListed = rest.length < entries.length;
    const place = rest.findIndex(({ created }) => created < entry.created);
    // Beyond the loaded ones it may have been counted already, as a pin for oneself.
    if (place < 0 && !isListed && this.hasMore) return this.readAgain();
    this.write(rest.toSpliced(place < 0 ? rest.length : place, 0, entry), isListed ? total : total + 1);
  }

  protected async remove(ids: string[]): Promise<void> {
    const gone = new Set(ids);
    const { entries, total, hasMore } = this;
    const kept = entries.filter(({ _id }) => !gone.has(_id));
    const goneCount = entries.length - kept.length;
    if (!this.isCurrent || (hasMore && (goneCount < gone.size || kept.length === 0))) return this.readAgain();
    if (goneCount > 0) this.write(kept, total - goneCount);
  }

  /** Entries that `replace` gives back keep their identity, and so does a list in which none changes. */
  protected replaceEach(replace: (entry: Entry) => Entry): void {
    void this.inTurn(() => {
      if (!this.isCurrent) return;
      const { entries } = this;
      const replaced = entries.map(replace);
      if (replaced.some((entry, place) => entry !== entries[place])) this.write(replaced, this.total);
    });
  }

  protected write(entries: Entry[], total: number): void {
    this.writePages(this.toPages(entries, total));
  }

  private writePages(pages: Page<Entry>[]): void {
    const data = { pages, pageParams: pages.map(({ page }) => page) };
    queryClient.setQueryData<Pages<Entry>>(this.queryKey, (cached) => cached && data);
  }

  /** Answers whether the list has grown. */
  private async takePage(number: number): Promise<boolean> {
    const page = await this.readPage(number);
    await this.untilRead();
    const countBefore = this.entries.length;
    const before = this.data?.pages.filter((each) => each.page < number) ?? [];
    const known = new Set(before.flatMap(({ list }) => list.map(({ _id }) => _id)));
    // The server has moved on, and its event is still on the way.
    const [pushedDown, newCount] = [page.list.filter(({ _id }) => known.has(_id)).length, page.totalCount - this.total];
    if (!this.isCurrent || pushedDown !== newCount) {
      await this.readAgain();
      return true;
    }
    if (newCount === 0) {
      this.writePages([...before, page]);
    } else {
      // So many pins came above. To read again would take as many from the end, where the user may be reading.
      const listed = new Set(this.entries.map(({ _id }) => _id));
      this.write([...this.entries, ...page.list.filter(({ _id }) => !listed.has(_id))], this.total);
    }
    return this.entries.length > countBefore;
  }

  private untilRead(): Promise<void> | undefined {
    const isBeingRead = () => (queryClient.getQueryState(this.queryKey)?.fetchStatus ?? 'idle') !== 'idle';
    if (!isBeingRead()) return undefined;
    return new Promise((resolve) => {
      const stop = queryClient.getQueryCache().subscribe(() => {
        if (isBeingRead()) return;
        stop();
        resolve();
      });
    });
  }
}
