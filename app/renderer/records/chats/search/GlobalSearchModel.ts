/*
 * Searches the server page by page and sorts the hits into four collections that are also
 * attributes of the model. A caller sets the text through `fetch`, moves on with `incrementPage`
 * and fetches again; `url` reads the page and text at that moment, and `parse` fills the
 * collections from the answer. Two flags decide whether a fetch is sent at all: one while a
 * request runs, one once the last page has come.
 */
import Backbone from 'backbone';
import _ from 'underscore';
import { BaseModel, type RequestHandle } from '../../../connection/rest';
import { asRecord, loginUserManager } from '../../../connection/session';
import { decryptText } from '../../../core/cipher';
import { CHAT_SEARCH_CATEGORIES, SEARCH_SIZE, SEARCH_TYPE } from '../../../core/consts';
import { Model } from '../../../core/mvc';
import { unsentRequest } from '../../living';
import { exclusionParameters, UsersCollection } from '../../users';

type Category = (typeof CHAT_SEARCH_CATEGORIES)[keyof typeof CHAT_SEARCH_CATEGORIES];
type Hit = Record<string, unknown>;

interface SearchAttributes {
  searchType?: number;
  searchSize?: number;
  searchLimit?: number;
  searchStr?: string;
  excludeIds?: string[];
  excludeRoomIds?: string[];
  [field: string]: unknown;
}

/**
 * Also the order in which `getChatsWhere` returns its matches.
 */
const CATEGORIES: Category[] = ['favorites', 'users', 'groups', 'messages'];

/**
 * Leads from a search type to the one category it fills. A type that is not in the map gives
 * undefined, and then `fetch` does not judge by length whether the end is reached.
 */
const CATEGORY_OF_TYPE = new Map<unknown, Category>(
  Object.entries(CHAT_SEARCH_CATEGORIES).map(([name, category]) => [
    SEARCH_TYPE[name as keyof typeof SEARCH_TYPE],
    category,
  ]),
);

@Model({ idAttribute: '_id' })
class HitModel extends Backbone.Model {}

/**
 * A room with users `[1, 2]` gets a `usersCount` of 2, in a copy. A value without a list of users
 * is returned as it is.
 */
function withUsersCount(room: unknown): unknown {
  const { users } = asRecord(room);
  return Array.isArray(users) ? { ...asRecord(room), usersCount: users.length } : room;
}

/**
 * The hit's own `attributes` field is dropped. `pick` takes just the keys that are there, so a hit
 * without a group does not gain an empty one.
 */
function toFoundMessage({ attributes, ...hit }: Hit): Hit {
  return {
    ...hit,
    ...(typeof hit.message === 'string' && { message: decryptText(hit.message) }),
    ..._.mapObject(_.pick(hit, 'group', 'room'), withUsersCount),
  };
}

/** One search on the server. Its collections hold the latest page only, and it never runs two requests. */
@Model({ defaults: { searchType: SEARCH_TYPE.CUSTOM, searchLimit: SEARCH_SIZE.maxNumber } })
export class GlobalSearchModel extends BaseModel<SearchAttributes> {
  readonly favorites = new Backbone.Collection([], { model: HitModel });
  readonly users = new UsersCollection();
  readonly groups = new Backbone.Collection([], { model: HitModel });
  readonly messages = new Backbone.Collection([], { model: HitModel });
  readonly options: SearchAttributes;
  page = 1;
  isReachedToEnd = false;
  isFetching = false;
  searchXHR?: RequestHandle;

  constructor(attributes: SearchAttributes = {}) {
    super(attributes);
    // A deep copy, so later changes to the caller's arrays do not reach the query. The exclusions
    // are read from here and therefore outlive `clear`, which empties the attributes.
    this.options = structuredClone(attributes);
    // Has to follow `super`, since class fields such as the collections exist only after it
    // returns.
    this.setCollections();
  }

  url = (): string => {
    const { excludeRoomIds } = this.options;
    // Without a list of ids, or with an empty one, the signed-in user is left out of the results.
    const excludeIds = this.options.excludeIds?.length ? this.options.excludeIds : [loginUserManager.getUserId() ?? ''];
    const query = [
      // A lone half of a pair, as a cut emoji leaves it, cannot be encoded.
      `keyword=${encodeURIComponent((this.get('searchStr') ?? '').replace(/\p{Surrogate}/gu, ''))}`,
      `size=${this.get('searchSize') ?? SEARCH_SIZE.maxNumber}`,
      `type=${this.get('searchType') ?? SEARCH_TYPE.CUSTOM}`,
      'history=1',
      `page=${this.page}`,
      ...exclusionParameters({ excludeIds, excludeRoomIds }),
    ];
    return `/search?${query.join('&')}`;
  };

  /** While a request runs, and after the last page, nothing is sent and the answer never comes. */
  fetch({ searchStr, ...options }: Backbone.ModelFetchOptions & { searchStr?: string } = {}): JQueryXHR {
    // Stored before the request is made, because `url` takes the text from the attributes. This
    // happens even if the fetch is then not sent.
    if (searchStr !== undefined) this.set({ searchStr }, { silent: true });
    // A search of the smallest size is never held back by the end flag, nor does its short answer
    // set it.
    const isCollapsed = this.get('searchSize') === SEARCH_SIZE.minNumber;
    if (isCollapsed) this.isReachedToEnd = false;
    if (this.isFetching || this.isReachedToEnd) return unsentRequest();

    this.setFetching(true);
    // Remembered, so that a failure can tell whether the page has been changed since.
    const { page } = this;
    const request = super.fetch({
      ...options,
      success: (...outcome) => {
        const category = CATEGORY_OF_TYPE.get(this.get('searchType'));
        // The collection already holds the new page here. If it has fewer hits than a full page,
        // no further one is asked for.
        if (category && !isCollapsed && this[category].length < SEARCH_SIZE.maxNumber) this.isReachedToEnd = true;
        options.success?.(...outcome);
      },
      // A failed page 2 goes back to 1. Page 1 stays, and so does a page that was changed in the
      // meantime, for instance by `resetPage`.
      error: (...outcome) => {
        // The next `incrementPage` asks for this page again.
        if (page > 1 && this.page === page) this.page -= 1;
        options.error?.(...outcome);
      },
      // Runs after success and failure alike. If the flag stayed up, no later fetch would be sent.
      complete: () => this.setFetching(false),
    });
    this.searchXHR = request as unknown as RequestHandle;
    return request;
  }

  /**
   * Fills the collections as a side effect and returns the remaining fields as attributes. The
   * categories are omitted from these, or the raw lists would take the place of the collections.
   * Empty data changes nothing, and a category without a list keeps its hits.
   */
  parse(answer: unknown): SearchAttributes {
    const data = asRecord(asRecord(answer).data);
    if (_.isEmpty(data)) return {};
    for (const category of CATEGORIES) {
      const { list } = asRecord(data[category]);
      if (!Array.isArray(list)) continue;
      // Drops entries that are not records, such as a null in the list.
      const hits = list.filter((hit) => hit === asRecord(hit));
      this[category].set(category === 'messages' ? hits.map(toFoundMessage) : hits);
    }
    // Filling a collection does not make the model itself announce a change, so this is done by
    // hand.
    this.trigger('change', this, {});
    return _.omit(data, CATEGORIES);
  }

  /** Also keeps a lost request from being sent again for a text that is gone. */
  abortRequest(): void {
    this.searchXHR?.abort();
  }

  incrementPage(): this {
    this.page += 1;
    return this;
  }

  resetPage(): this {
    this.page = 1;
    return this;
  }

  setFetching(isFetching: boolean): void {
    this.isFetching = isFetching;
    this.trigger('change:isFetching', isFetching);
  }

  /**
   * Clearing removes every attribute, the collections and defaults included. The collections are
   * put back here, and `url` has its own fallbacks for size and type. The page number stays until
   * `resetPage`. Silent unless the options say otherwise.
   */
  clear(options?: Backbone.Silenceable): this {
    for (const category of CATEGORIES) this[category].reset([], { silent: true });
    this.isReachedToEnd = false;
    super.clear({ silent: true, ...options });
    return this.setCollections();
  }

  getChatsWhere(attributes: Hit): Backbone.Model[] {
    return CATEGORIES.flatMap((category): Backbone.Model[] => this[category].where(attributes));
  }

  /**
   * The request is aborted first, so that a late answer does not fill the users again after their
   * release.
   */
  release(): void {
    this.abortRequest();
    this.users.release();
  }

  /**
   * Makes `get('users')` and the field `users` the same object.
   */
  private setCollections(): this {
    const { favorites, users, groups, messages } = this;
    return this.set({ favorites, users, groups, messages }, { silent: true });
  }
}
