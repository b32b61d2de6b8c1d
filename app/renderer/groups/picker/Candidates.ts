import { wasAborted } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import { SEARCH_SIZE, SEARCH_TYPE } from '../../core/consts';
import { GlobalSearchModel } from '../../records/chats';
import { listOfAnswer, type PagedCollection } from '../../records/living';
import { RoomUsersCollection, type RoomUsersOptions } from '../../records/rooms';
import { type PersonModel, type UserExclusions, UsersCollection } from '../../records/users';

/** Asks for the page after the last one that came, and tells whether that was the end. A lost one may still come. */
type LoadPage = (done: (isLast: boolean) => void, fail: () => void) => void;

/** The people that a picker lists, page by page. A page that failed is the next one asked for. */
export class Candidates {
  isLoading = false;
  hasFailed = false;
  isComplete = false;

  constructor(
    readonly users: PagedCollection<PersonModel>,
    private readonly loadPage: LoadPage,
    private readonly onRelease?: () => void,
  ) {}

  /** `users` raises "progress" when the request begins and when it ends. */
  loadMore(): void {
    if (this.isLoading || this.isComplete) return;
    this.report({ isLoading: true, hasFailed: false });
    this.loadPage(
      (isComplete) => this.report({ isLoading: false, hasFailed: false, isComplete }),
      () => this.report({ isLoading: false, hasFailed: true }),
    );
  }

  release(): void {
    this.users.off('progress');
    this.onRelease?.();
    this.users.release();
  }

  private report(state: object): void {
    Object.assign(this, state);
    this.users.trigger('progress');
  }
}

function paged(users: PagedCollection<PersonModel>, options?: object): Candidates {
  return new Candidates(users, (done, fail) => {
    users.fetch({
      ...options,
      remove: false,
      merge: false,
      error: fail,
      onLost: fail,
      success(_users, answer) {
        const isLast =
          listOfAnswer(answer).length === 0 || users.length >= Number(asRecord(asRecord(answer).data).total);
        users.incrementPage();
        // A collection takes no new request before this one has ended.
        queueMicrotask(() => done(isLast));
      },
    });
  });
}

/** The members of a room; with a text, those whom the server finds by it. */
export function roomCandidates(room: RoomUsersOptions, searchStr?: string): Candidates {
  return paged(new RoomUsersCollection([], room), { searchStr });
}

/** The organisation's people; with a text, those whom the server finds by it. */
export function contactCandidates(exclusions: UserExclusions, searchStr?: string): Candidates {
  const users = new UsersCollection([], exclusions);
  if (!searchStr) return paged(users);

  const search = new GlobalSearchModel({
    searchType: SEARCH_TYPE.USERS,
    searchStr,
    excludeIds: [...(exclusions.excludeIds ?? [])],
    excludeRoomIds: [...(exclusions.excludeRoomIds ?? [])],
  });
  let nextPage = 1;
  const loadPage: LoadPage = (done, fail) => {
    const page = nextPage;
    search.abortRequest();
    search.page = page;
    search.fetch({
      error: (_search, failure) => wasAborted(failure) || fail(),
      onLost: fail,
      success() {
        nextPage = page + 1;
        users.add(search.users.toJSON());
        queueMicrotask(() => done(search.users.length < SEARCH_SIZE.maxNumber));
      },
    });
  };
  return new Candidates(users, loadPage, () => search.release());
}
