import type Backbone from 'backbone';
import { type RequestFailure, type RequestHandle, wasAborted } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import { OwningCollection } from './OwningCollection';

/** The framework's fetch options. All of them, also a caller's own, come back with each "add" event. */
export interface PageOptions extends Backbone.CollectionFetchOptions {
  direction?: string;
  /** Leaves out the entries that their record's `validate` refuses. */
  validate?: boolean;
}

/** The entries of an answer's `data.list` that are records. */
export function listOfAnswer(answer: unknown): Record<string, unknown>[] {
  const { list } = asRecord(asRecord(answer).data);
  return Array.isArray(list) ? list.filter((entry) => entry === asRecord(entry)) : [];
}

/** What a fetch answers that asked for nothing. */
export function unsentRequest(): JQueryXHR {
  return Object.assign(new Promise(() => {}), { abort() {} }) as unknown as JQueryXHR;
}

/** A list that the server hands out page by page. One request is under way at most, and no page is ever skipped. */
export class PagedCollection<Item extends Backbone.Model = Backbone.Model> extends OwningCollection<Item> {
  page = 1;
  // biome-ignore lint/suspicious/noExplicitAny: entries a page; the number hides the framework's method of this name
  declare size: any;
  isFetching = false;
  fetchXhr?: RequestHandle;
  /** The page that was asked for and has not come. */
  protected missingPage?: number;

  /** While no request is under way, this means that one has failed. */
  get hasMissingPage(): boolean {
    return this.missingPage !== undefined;
  }

  override parse(answer: unknown): object[] {
    return listOfAnswer(answer);
  }

  /** Stays at a page that is still on its way or has failed, so that the next fetch asks for it again. */
  incrementPage(): this {
    if (this.missingPage !== this.page) this.page++;
    return this;
  }

  setFetching(isFetching: boolean): void {
    this.isFetching = isFetching;
    this.trigger('change:isFetching', isFetching);
  }

  /** Also keeps a lost request from being sent again when the network is back. */
  abortRequest(): void {
    this.fetchXhr?.abort();
  }

  /** Takes the place of the request under way. A cancelled request reaches only its caller's `complete`. */
  override fetch(options: PageOptions = {}): JQueryXHR {
    this.abortRequest();
    this.missingPage = this.page;
    this.setFetching(true);
    const request = super.fetch({
      ...options,
      success: (...outcome) => {
        this.missingPage = undefined;
        options.success?.(...outcome);
      },
      error: (collection, failure: RequestFailure, sent) => {
        if (!wasAborted(failure)) options.error?.(collection, failure, sent);
      },
      complete: (...outcome: unknown[]) => {
        // A callback above may have asked for the next page already.
        if (!this.fetchXhr || this.fetchXhr.hasEnded) this.setFetching(false);
        (options.complete as ((...outcome: unknown[]) => void) | undefined)?.(...outcome);
      },
    });
    this.fetchXhr = request as unknown as RequestHandle;
    return request;
  }

  override release(): void {
    this.abortRequest();
    super.release();
  }

  protected startOver(): void {
    this.page = 1;
    this.missingPage = undefined;
  }
}
