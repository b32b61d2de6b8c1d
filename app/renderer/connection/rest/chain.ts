import type { RequestHandle } from './RequestHandle';
import type { ErrorCallback, HttpMethod, RequestRecord, SuccessCallback } from './requests';

/** A request on its way through the interceptors. */
export interface OutgoingRequest extends RequestRecord {
  type: HttpMethod;
  /** The whole address. */
  address: string;
  handle: RequestHandle;
  success: SuccessCallback;
  error: ErrorCallback;
  /** Takes a 401 in place of `error`. */
  unauthorized?: () => void;
}

export interface RequestHandler {
  handle(request: OutgoingRequest): void;
}

export interface Interceptor {
  handle(request: OutgoingRequest, next: RequestHandler): void;
}
