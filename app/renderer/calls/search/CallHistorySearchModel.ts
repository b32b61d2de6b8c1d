import Backbone from 'backbone';
import { BaseModel, type RequestHandle, wasAborted } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import type { SearchOutcome } from '../../contacts';
import { CALLS_SEARCH_TYPE } from '../../core/consts';
import { Model } from '../../core/mvc';

/** Of each kind, while all kinds are shown. */
export const FEW = 3;
const ALL = 2_147_483_647;

interface SearchAttributes {
  searchType: number;
  searchStr: string;
}

@Model({ idAttribute: '_id' })
class HitModel extends Backbone.Model {}

/** A search for the people, groups and telephone numbers that the user may have had calls with. */
@Model({ defaults: { searchType: CALLS_SEARCH_TYPE.CUSTOM, searchStr: '' } })
export class CallHistorySearchModel extends BaseModel<SearchAttributes> {
  readonly users = new Backbone.Collection<Backbone.Model>([], { model: HitModel });
  readonly groups = new Backbone.Collection<Backbone.Model>([], { model: HitModel });
  readonly phones = new Backbone.Collection<Backbone.Model>([], { model: HitModel });
  private request?: RequestHandle;

  url = (): string => {
    const { searchType, searchStr = '' } = this.attributes;
    // A lone half of a pair, as a cut emoji leaves it, cannot be encoded.
    const keyword = encodeURIComponent(searchStr.replace(/\p{Surrogate}/gu, ''));
    const size = searchType === CALLS_SEARCH_TYPE.CUSTOM ? FEW : ALL;
    return `/search/callhistory?keyword=${keyword}&size=${size}&type=${searchType}&page=1`;
  };

  /** Takes the place of a search that still runs. With a type, its hits join those that are there. */
  search(wish: Partial<SearchAttributes>, onOutcome: (outcome: SearchOutcome) => void): void {
    this.abortRequest();
    this.set(wish);
    this.request = this.fetch({
      remove: this.get('searchType') === CALLS_SEARCH_TYPE.CUSTOM,
      success: () => onOutcome('answered'),
      error: (_model, failure) => wasAborted(failure) || onOutcome('failed'),
      onLost: () => onOutcome('lost'),
    } as Backbone.ModelFetchOptions) as unknown as RequestHandle;
  }

  parse(answer: unknown, { remove = true }: Backbone.ModelFetchOptions & { remove?: boolean } = {}): SearchAttributes {
    const { contacts, groups, phones } = asRecord(asRecord(answer).data);
    for (const [hits, section] of [
      [this.users, contacts],
      [this.groups, groups],
      [this.phones, phones],
    ] as const) {
      const { list } = asRecord(section);
      if (Array.isArray(list)) hits.set(list.filter((hit) => asRecord(hit)._id) as object[], { remove });
    }
    return {} as SearchAttributes;
  }

  /** Back to the first hits of each kind. */
  collapse(): void {
    this.abortRequest();
    this.set({ searchType: CALLS_SEARCH_TYPE.CUSTOM });
    for (const hits of this.sections) hits.reset(hits.first(FEW));
  }

  clear(): this {
    this.abortRequest();
    for (const hits of this.sections) hits.reset();
    return this.set({ searchType: CALLS_SEARCH_TYPE.CUSTOM, searchStr: '' });
  }

  abortRequest(): void {
    this.request?.abort();
    this.request = undefined;
  }

  private get sections() {
    return [this.users, this.groups, this.phones];
  }
}
