import type Backbone from 'backbone';
import { safePath } from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { LivingRecords, listOfAnswer, PagedCollection, type PageOptions, unsentRequest } from '../../living';
import { RoomUserModel, type UserAttributes } from '../../users';

type Members = (RoomUserModel | UserAttributes)[];

export interface RoomUsersOptions {
  chatId?: string | 0;
  chatType?: number;
  paramsUsersData?: { excludeIds?: string | readonly string[]; type?: number };
  sortData?: { sortString?: string; sortByString?: string; sortDirString?: string };
}

interface MemberPageOptions extends PageOptions {
  searchStr?: string;
}

export interface LoadAllOptions extends Omit<PageOptions, 'success' | 'error' | 'complete'> {
  success?(members: RoomUsersCollection, lastAnswer: unknown, options: LoadAllOptions): void;
  error?(): void;
}

/** By the room's own id. */
export const livingMemberLists = new LivingRecords<RoomUsersCollection>();

/** A room's members, as far as they are loaded. Their roles follow the room's updates. */
export class RoomUsersCollection extends PagedCollection<RoomUserModel> {
  override model = RoomUserModel;
  readonly chatId: string | 0;
  readonly chatType?: number;
  searchString?: string;
  /** The page to return to when a search ends. */
  curPage?: number;
  usersLength = 0;
  isReachedToEnd = false;
  private readonly filters: Record<string, unknown>;
  private missingBeforeSearch?: number;
  /** Announced since the page was asked for, which may be older. */
  private readonly newerRoles = new Map<unknown, number>();
  private isLoadingAll = false;
  /** Whoever leaves shifts the server's pages, so that a load which went on would pass somebody over. */
  private havePagesShifted = false;
  /** They outlast a load that is cancelled and begun again, as happens whenever somebody joins. */
  private waitingForAll: LoadAllOptions[] = [];

  constructor(members?: Members | null, { chatId = 0, chatType, paramsUsersData, sortData }: RoomUsersOptions = {}) {
    super();
    this.size = 100;
    this.chatId = chatId;
    this.chatType = chatType;
    this.filters = {
      excludeIds: paramsUsersData?.excludeIds,
      sortBy: sortData?.sortByString,
      sortDirString: sortData?.sortDirString,
      sortString: sortData?.sortString,
      type: paramsUsersData?.type,
    };
    if (members) this.reset(members, { silent: true });
    this.on('request', () => this.newerRoles.clear());
    livingMemberLists.file(this, chatId);
  }

  override url = (): string => {
    const query = Object.entries({ page: this.page, size: this.size, ...this.filters, text: this.searchString })
      .map(([name, value]) => [name, [value ?? []].flat().map(String).map(encodeURIComponent).join(',')])
      .flatMap(([name, value]) => (value ? `${name}=${value}` : []));
    return `${this.apiRoot}${safePath`/room/${String(this.chatId)}/users`}?${query.join('&')}`;
  };

  override parse(answer: unknown): object[] {
    return listOfAnswer(answer).map((member) =>
      this.newerRoles.has(member._id) ? { ...member, status: this.newerRoles.get(member._id) } : member,
    );
  }

  override fetch({ searchStr, ...options }: MemberPageOptions = {}): JQueryXHR {
    this.searchString = searchStr;
    return this.isFetching || this.isReachedToEnd ? unsentRequest() : this.fetchPage(options);
  }

  /** However many searches follow one another, their end returns to where the list stood before the first. */
  fetchBySearch({ searchStr, ...options }: MemberPageOptions = {}): JQueryXHR {
    if (!this.searchString) this.missingBeforeSearch = this.missingPage;
    this.resetPage(this.searchString ? this.curPage : this.page);
    this.searchString = searchStr;
    this.isReachedToEnd = false;
    return super.fetch(options);
  }

  /** Loads every page and merges it into what is there. Whoever asks while that goes on shares the one load. */
  fetchAll(options: LoadAllOptions = {}): void {
    this.waitingForAll.push(options);
    if (!this.isLoadingAll) this.loadAll(options);
  }

  /** Loads everybody anew, in place: members who stay keep their records, and those who left go at the end. */
  reload(options: LoadAllOptions = {}): void {
    this.waitingForAll.push(options);
    this.loadAll(options, new Set(this.models));
  }

  resetSearchStr(): void {
    this.searchString = undefined;
    this.page = this.curPage ?? this.page;
    this.missingPage = this.missingBeforeSearch;
  }

  resetPage(pageToRemember = 1): this {
    this.startOver();
    this.curPage = pageToRemember;
    this.usersLength = 0;
    return this;
  }

  override reset(members?: Members, options?: Backbone.Silenceable): RoomUserModel[] {
    this.abortRequest();
    this.startOver();
    this.usersLength = 0;
    this.searchString = undefined;
    this.isReachedToEnd = false;
    return super.reset(members, options);
  }

  removeUser({ id }: { id?: string }): void {
    this.havePagesShifted = true;
    const member = id === undefined ? undefined : this.get(id);
    if (!member) return;
    this.remove(member);
    member.destroy();
  }

  clearUsers(): void {
    this.abortRequest();
    this.isReachedToEnd = false;
    this.remove(this.models);
  }

  /** Takes the `users` of a room's update as they came. */
  takeRoles(entries: unknown): void {
    for (const { id, status } of Array.isArray(entries) ? entries.map(asRecord) : []) {
      if (typeof id !== 'string' || typeof status !== 'number') continue;
      if (this.isFetching) this.newerRoles.set(id, status);
      this.get(id)?.set({ status });
    }
  }

  override release(): void {
    livingMemberLists.drop(this);
    this.waitingForAll = [];
    super.release();
  }

  private fetchPage(options: PageOptions): JQueryXHR {
    return super.fetch({
      ...options,
      success: (members, answer, sent) => {
        if (listOfAnswer(answer).length < this.size) this.isReachedToEnd = true;
        options.success?.(members, answer, sent);
      },
    });
  }

  private loadAll({ success, error, ...options }: LoadAllOptions, unconfirmed = new Set<RoomUserModel>()): void {
    this.abortRequest();
    this.resetPage();
    this.searchString = undefined;
    this.isReachedToEnd = false;
    this.havePagesShifted = false;

    const takePage = (answer: unknown) => {
      const list = listOfAnswer(answer);
      this.usersLength += list.length;
      for (const { _id } of list) unconfirmed.delete(this.get(String(_id)));
      const isLast = list.length === 0 || this.usersLength >= Number(asRecord(asRecord(answer).data).total);
      if (!isLast) {
        this.incrementPage();
        return loadPage();
      }
      this.remove([...unconfirmed]);
      for (const caller of this.endLoad()) caller.success?.(this, answer, caller);
    };
    const loadPage = (): void => {
      this.isLoadingAll = true;
      this.fetchPage({
        remove: false,
        ...options,
        success: (_members, answer) =>
          this.havePagesShifted ? this.loadAll(options, new Set(this.models)) : takePage(answer),
        error: () => {
          for (const caller of this.endLoad()) caller.error?.();
        },
        complete: () => {
          if (!this.isFetching) this.isLoadingAll = false;
        },
      });
    };
    loadPage();
  }

  private endLoad(): LoadAllOptions[] {
    this.isLoadingAll = false;
    return this.waitingForAll.splice(0);
  }
}
