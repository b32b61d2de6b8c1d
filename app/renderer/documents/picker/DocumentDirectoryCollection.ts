/*
 * Loads the entries of a storage folder page by page into one growing collection. `fetch` lets one
 * request through at a time and none after the last page, `url` builds the address from the
 * current folder and page, and `parse` reads the answer and moves the position on. The page number
 * and the two flags are the state that ties the three together.
 */
import type Backbone from 'backbone';
import { cleanupQueryParams } from '../../connection/query';
import { BaseCollection } from '../../connection/rest';
import { config } from '../../core/config';

const PAGE_SIZE = 20;

interface DirectoryPage {
  content?: object[];
  totalElements?: number;
  last?: boolean;
}

/** One folder of the cloud storage. Every fetch adds its next page. */
export class DocumentDirectoryCollection extends BaseCollection {
  readonly service = config.APIDocumentServiceEndpoint;
  /** Absent for the root. */
  directoryId?: number;
  /**
   * The page to ask for next, counted from 0. It moves on only when an answer is parsed, so a
   * fetch after a failure asks for the same page again.
   */
  page = 0;
  totalCount?: number;
  isReachedToEnd = false;
  isFetching = false;

  /**
   * Worked out anew for each request. Page 2 of folder 7 gives
   * '/directory?directoryId=7&page=2&size=20'. `String` would turn an undefined value into the
   * word 'undefined', so the fields go through the cleanup first.
   */
  override url = () => {
    const { directoryId, page } = this;
    const fields = Object.entries(cleanupQueryParams({ directoryId, page, size: PAGE_SIZE }));
    return `/directory?${new URLSearchParams(fields.map(([name, value]) => [name, String(value)]))}`;
  };

  override fetch(options?: Backbone.CollectionFetchOptions): JQueryXHR {
    // A refused call returns an empty array that is only typed as a request, so a caller can't
    // count on its having a request's methods.
    if (this.isReachedToEnd || this.isFetching) return [] as unknown as JQueryXHR;
    this.isFetching = true;
    // A failed request doesn't get as far as `parse`, which clears the flag on success. Left set,
    // the flag would block later fetches.
    this.once('error', () => {
      this.isFetching = false;
    });
    // `remove: false` keeps the entries of earlier pages, which Backbone would otherwise drop for
    // being absent from the new answer. The caller's options come last and can override these.
    return super.fetch({ remove: false, service: this.service, ...options });
  }

  /**
   * Accepts a page either wrapped in `data` or bare. Backbone parses before it triggers 'sync', so
   * listeners to that event see the flags and the page number already updated.
   */
  override parse({ data, ...bare }: DirectoryPage & { data?: DirectoryPage }): object[] {
    // An answer that doesn't say whether it is the last page counts as the last, which ends the
    // paging instead of asking on without end.
    const { content = [], totalElements, last = true } = data ?? bare;
    this.isFetching = false;
    this.isReachedToEnd = last;
    this.totalCount = totalElements;
    this.page++;
    return content;
  }
}
