import { debounce } from 'underscore';
import { handRaisingUserListQueries, type RaisedHand } from '../../calls';
import { loggable } from '../../connection/logging';
import { queryClient } from '../../connection/query';
import { log } from '../../core/logging';
import {
  changeEach,
  HAND_RISING_DEFAULT_PAGE,
  type HandPages,
  participantsIn,
  transformHandRaisingParticipantsToPages,
} from './handPages';

/** What somebody sends, 1 for each track. */
export type MediaState = Pick<RaisedHand, 'veskoUserId' | 'media' | 'secondaryMedia'>;

/**
 * One conference's raised hands in the query cache, oldest first. What happens while the list is being read may or may
 * not be in the answer, so the reading begins again.
 */
export class HandList {
  private readonly queryKey = handRaisingUserListQueries.getHandRaising(this.conferenceId).queryKey;
  /** Raised hands whose owners are being asked for, by user. Whatever is taken out counts no more. */
  private readonly lookups = new Map<string, symbol>();

  /** Searches and lookups ask the server at their next use. A burst of events costs one search. */
  private readonly invalidateAllQueriesExceptDefault = debounce(() => {
    const baseKey = [handRaisingUserListQueries.baseKey, this.conferenceId];
    const isOther = ({ queryKey: [, , keyword, ids] }: { queryKey: readonly unknown[] }) => Boolean(keyword || ids);
    void queryClient.invalidateQueries({ queryKey: baseKey, predicate: isOther });
  }, 0);

  constructor(readonly conferenceId: string) {}

  async raise(userId: string): Promise<void> {
    if (!this.beginChange() || this.lookups.has(userId) || this.has(userId)) return;
    const lookup = Symbol();
    this.lookups.set(userId, lookup);
    try {
      const query = handRaisingUserListQueries.getHandRaising(this.conferenceId, undefined, userId);
      const found = await queryClient.fetchInfiniteQuery({ ...query, staleTime: 0 });
      if (this.lookups.get(userId) !== lookup) return;
      this.lookups.delete(userId);
      this.add(found.pages[0]?.users[0]);
    } catch (error) {
      if (this.lookups.get(userId) === lookup) this.lookups.delete(userId);
      log.error('[hands] Failed to read who has raised a hand', loggable(error));
    }
  }

  lower(userId: string): void {
    // That hand has not been counted yet.
    if (this.lookups.delete(userId) || !this.beginChange()) return;
    const total = this.total - 1;
    const entries = participantsIn(this.data).filter(({ _id }) => _id !== userId);
    if (total < 1) this.write(HAND_RISING_DEFAULT_PAGE);
    else this.writeEntries(entries, total);
  }

  lowerAll(): void {
    this.lookups.clear();
    if (this.beginChange()) this.write(HAND_RISING_DEFAULT_PAGE);
  }

  update(userId: unknown, fields: Partial<RaisedHand>): void {
    this.change((entry) => (entry._id === userId ? { ...entry, ...fields } : entry));
  }

  takeMedia({ veskoUserId, media, secondaryMedia }: MediaState): void {
    this.change((entry) => (entry.veskoUserId === veskoUserId ? { ...entry, media, secondaryMedia } : entry));
  }

  /** Their totals follow with the events of their hands. */
  drop(userIds: string[]): void {
    if (!this.beginChange() || !this.data) return;
    const pages = this.data.pages.map((page) => {
      return { ...page, users: page.users.filter(({ _id }) => !userIds.includes(_id)) };
    });
    this.write({ ...this.data, pages });
  }

  /** Also in the midst of its first reading, which would else go on. */
  readonly readAgain = debounce(async () => {
    const filter = { queryKey: this.queryKey, exact: true };
    await queryClient.cancelQueries(filter);
    await queryClient.invalidateQueries(filter);
  }, 0);

  /** The next opening shows what the server then says. */
  forget(): void {
    this.lookups.clear();
    this.invalidateAllQueriesExceptDefault.cancel();
    this.readAgain.cancel();
    queryClient.removeQueries({ queryKey: this.queryKey, exact: true });
  }

  private get data(): HandPages | undefined {
    return queryClient.getQueryData(this.queryKey);
  }

  private get total(): number {
    return this.data?.pages[0]?.totalCount ?? 0;
  }

  private has(userId: string): boolean {
    return participantsIn(this.data).some(({ _id }) => _id === userId);
  }

  /** Answers whether the list can be changed in its place. */
  private beginChange(): boolean {
    this.invalidateAllQueriesExceptDefault();
    if (queryClient.getQueryState(this.queryKey)?.fetchStatus === 'fetching') {
      this.readAgain();
      return false;
    }
    return Boolean(this.data);
  }

  private change(change: (entry: RaisedHand) => RaisedHand): void {
    if (this.beginChange() && this.data) this.write(changeEach(this.data, change));
  }

  private add(entry: RaisedHand | undefined): void {
    if (!entry || !this.beginChange() || this.has(entry._id)) return;
    const [entries, total] = [participantsIn(this.data), this.total];
    if (entries.length >= total) this.writeEntries([...entries, entry], total + 1);
    else this.writeEntries(entries, total + 1);
  }

  private writeEntries(entries: RaisedHand[], total: number): void {
    const pages = transformHandRaisingParticipantsToPages(entries, total);
    if (pages.length > 0) this.write({ pages, pageParams: pages.map(({ page }) => page) });
    else this.readAgain();
  }

  private write(data: HandPages): void {
    queryClient.setQueryData(this.queryKey, data);
  }
}
