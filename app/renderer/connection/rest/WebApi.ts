/*
 * Turns a request record into a handle and a message for the interceptor chain, which ends at the
 * transport. The answer settles the handle, and the end of the handle brings `complete`. A request
 * that gets no answer goes one of two ways: with `onLost` it waits and is sent again under the
 * same handle; otherwise it fails, and a lost read is left with `offlineManager` for a replay.
 * Until `setInterceptors` is called, requests go straight to the transport.
 */
import type Backbone from 'backbone';
import _ from 'underscore';
import { connectivityChecker } from '../../core/connectivity';
import { httpType } from '../../core/consts';
import type { WebLogger } from '../../core/logging';
import { localStorageManager } from '../../core/storage';
import { offlineManager } from '../offline';
import { loginUserManager } from '../session';
import { AjaxTransport, type DefaultRequestOptions } from './AjaxTransport';
import { AuthApiService } from './AuthApiService';
import type { Interceptor, RequestHandler } from './chain';
import { HeadStart } from './HeadStart';
import { InterceptorChainLink } from './InterceptorChainLink';
import { LineWait } from './LineWait';
import { RequestHandle } from './RequestHandle';
import {
  type ErrorCallback,
  type HttpMethod,
  isUnanswered,
  OUTDATED,
  type RequestRecord,
  type SuccessCallback,
} from './requests';
import { tokenHeaders } from './TokenInterceptor';

export interface WebApiOptions {
  /** The server's address followed by "/api/v2". */
  rootUrl: string;
  defaultRequestOptions?: DefaultRequestOptions;
}

export type SyncOptions = Partial<Omit<RequestRecord, 'type'>> & { type?: string; attrs?: unknown };
export type Synced = (Backbone.Model | Backbone.Collection) & { service?: string };

const SYNC_METHODS: Record<string, string> = {
  create: 'POST',
  update: 'PUT',
  patch: 'PATCH',
  delete: 'DELETE',
  read: 'GET',
};
const SYNC_METHODS_WITH_BODY = ['create', 'update', 'patch'];
const ABORTED = { status: 0, statusText: 'abort' };

/** The callback-style client of one server. Each request ends exactly once. */
export class WebApi {
  readonly authApiService: AuthApiService;
  private readonly transport: HeadStart;
  private chain: RequestHandler;

  constructor(
    private readonly options: WebApiOptions,
    log: WebLogger,
  ) {
    this.transport = new HeadStart(new AjaxTransport(options.defaultRequestOptions));
    this.chain = this.transport;
    this.authApiService = new AuthApiService(this, loginUserManager, localStorageManager, log);
  }

  /** The first of the list sees each request first. */
  setInterceptors(interceptors: Interceptor[]): void {
    // Built from the back: [A, B] becomes A, then B, then the transport. An empty list leaves the
    // transport alone.
    this.chain = interceptors.reduceRight<RequestHandler>(
      (next, interceptor) => new InterceptorChainLink(interceptor, next),
      this.transport,
    );
  }

  get<Body>(url: string, data?: unknown, success?: SuccessCallback<Body>, error?: ErrorCallback, service?: string) {
    return this.request({ type: httpType.GET, url, data, success, error, service });
  }

  post<Body>(url: string, data?: unknown, success?: SuccessCallback<Body>, error?: ErrorCallback, service?: string) {
    return this.request({ type: httpType.POST, url, data, success, error, service });
  }

  put<Body>(url: string, data?: unknown, success?: SuccessCallback<Body>, error?: ErrorCallback, service?: string) {
    return this.request({ type: httpType.PUT, url, data, success, error, service });
  }

  delete<Body>(url: string, success?: SuccessCallback<Body>, error?: ErrorCallback, service?: string) {
    return this.request({ type: httpType.DELETE, url, success, error, service });
  }

  request<Body>(record: RequestRecord<Body>): RequestHandle<Body> {
    const type = record.type ?? httpType.GET;
    // Taken once at the start, so that no later attempt runs in another user's session.
    const isSameSession = loginUserManager.watchSession();

    // The old handle has ended by then, so the replay gets a new one and reaches the caller only
    // through the callbacks. Keeping it as the attempt lets the old handle still abort it.
    const replay = (): void => {
      if (isSameSession() && !handle.isAborted) handle.attempt = this.request(record);
    };
    // Here the handle is still open, so the same one is used again. After a change of session it
    // is rejected without the error callback.
    const wait = new LineWait(() => (isSameSession() ? send() : handle.reject(OUTDATED)));
    const error: ErrorCallback = (failure, statusText, detail) => {
      // An abort comes through here as well, with status 0; without the check of `isAborted` it
      // would start a new wait.
      if (record.onLost && isUnanswered(failure) && !handle.isAborted && isSameSession()) {
        // The wait takes the place of the dead attempt before `onLost` runs, so an abort from
        // inside that callback already stops it.
        handle.attempt = wait.begin();
        record.onLost();
        return;
      }
      // A handle that has ended ignores this along with the callback, so a late failure has no
      // effect.
      handle.reject(failure, () => {
        // An abort has status 0 too, but must neither be replayed nor be reported as lost.
        const isLost = failure.status === 0 && !handle.isAborted;
        // Only a read is safe to repeat unasked: a lost write may have been carried out all the same.
        if (isLost && type === httpType.GET && isSameSession()) offlineManager.lastErrorRequest = replay;
        // The replay is stored before the check starts, so it is in place whatever the check
        // finds.
        if (isLost) void connectivityChecker.check();
        call(record.error, failure, statusText, detail);
        if (isLost) call(record.failed);
      });
    };
    const success: SuccessCallback = (body, statusText, response) =>
      handle.resolve(body as Body, () => call(record.success, body as Body, statusText, response));
    const handle: RequestHandle<Body> = new RequestHandle({
      // The handle is marked as aborted before this runs, so `error` rejects it at once.
      onAbort: () => error(ABORTED, ABORTED.statusText),
      onEnd: () => call(record.complete),
    });

    // Worked out once, outside `send`, so that a repeated attempt goes to the same server.
    const address = this.addressOf(record);
    // Each attempt passes through the whole chain again and so picks up the token of that moment.
    const send = () => this.chain.handle({ ...record, type, address, handle: handle as RequestHandle, success, error });
    send();
    return handle;
  }

  /** Sends a read whose reader is still being made, and will ask for the same path. */
  readAhead(url: string, service?: string): void {
    // An early read skips the interceptors. Its address and token headers must equal those of the
    // reader's request when that reaches the transport, or the two are not matched and the read is
    // made twice.
    const address = this.addressOf({ url, service });
    // A token that is due for its renewal is the reader's to renew.
    if (loginUserManager.isAuthorized() && !loginUserManager.hasTokenExpired())
      this.transport.begin({ url, address, headers: tokenHeaders(loginUserManager.getTokenFor(address)) });
  }

  forgetAhead(): void {
    this.transport.end();
  }

  /** The persistence call of models and collections. */
  sync(method: string, model: Synced, options: SyncOptions = {}): RequestHandle {
    const hasBody = SYNC_METHODS_WITH_BODY.includes(method);
    // Explicit options win over the model. A body is taken from `data`, then `attrs`, then the
    // model's attributes; a read or delete without `data` has none. The type is put in capitals
    // because the comparison with GET is exact.
    const handle = this.request({
      ...options,
      type: (options.type ?? SYNC_METHODS[method])?.toUpperCase() as HttpMethod,
      url: options.url ?? _.result(model, 'url'),
      service: options.service ?? model.service,
      data: options.data ?? (hasBody ? (options.attrs ?? model.toJSON()) : undefined),
    });
    model.trigger('request', model, handle, options);
    return handle;
  }

  private addressOf({ url, service }: Pick<RequestRecord, 'url' | 'service'>): string {
    // A full address is used as it stands, and `service` is ignored.
    if (/^https?:\/\//i.test(url)) return url;
    const { rootUrl } = this.options;
    // A service replaces the "/api/v2" part: service "/x" and path "/y" give the host followed by
    // "/x/y", and without a service it is "/api/v2/y".
    return (service ? rootUrl.replace(/\/api\/v2$/, '') + service : rootUrl) + url;
  }
}

function call<Values extends unknown[]>(callback: ((...values: Values) => void) | undefined, ...values: Values): void {
  if (typeof callback === 'function') callback(...values);
}
