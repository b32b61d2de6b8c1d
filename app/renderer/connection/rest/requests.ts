import type { httpType } from '../../core/consts';

export type HttpMethod = keyof typeof httpType;

export interface Envelope<Data = unknown> {
  code: number;
  data: Data;
  time: number;
}

interface ResponseInfo {
  url: string;
  status: number;
}

/** Either the transport's record (`status` 0: no answer came) or, on the sign-in paths, the refusing envelope. */
export interface RequestFailure {
  status?: number;
  statusText?: string;
  responseText?: string;
  responseJSON?: { errCode?: number; code?: number; message?: string };
  code?: number;
}

/** The caller's own `abort` also ends in its error callback, and is nothing to tell the user or the log. */
export function wasAborted(failure: RequestFailure): boolean {
  return failure.statusText === 'abort';
}

const GATEWAY_FAILURES: unknown[] = [502, 503, 504];

/** No answer came, or only that of a proxy in front of a server that is away. */
export function isUnanswered({ status }: RequestFailure): boolean {
  return status === 0 || GATEWAY_FAILURES.includes(status);
}

/** The answer came after its session had ended or its server had been left. */
export const OUTDATED: RequestFailure = Object.freeze({ statusText: 'outdated' });

/** The transport says the same of a body that is no JSON. */
export const UNREADABLE: RequestFailure = Object.freeze({ statusText: 'parsererror' });

export type SuccessCallback<Body = unknown> = (body: Body, statusText: string, response: ResponseInfo) => void;
export type ErrorCallback = (failure: RequestFailure, statusText?: string, detail?: unknown) => void;

/** For a read that follows what others change. After an outage, nobody would ask it a second time. */
export const UNTIL_ANSWERED = { onLost() {} };

export interface RequestRecord<Body = unknown> {
  type?: HttpMethod;
  /** A path below the root, or a whole address. */
  url: string;
  /** Another root on the same server, in place of "/api/v2". */
  service?: string;
  data?: unknown;
  headers?: Record<string, string>;
  success?: SuccessCallback<Body>;
  error?: ErrorCallback;
  /** After `error`, when the request ended without a status. */
  failed?: () => void;
  /**
   * For a read that somebody is waiting for. Without an answer it does not end: it is sent again by itself until one
   * comes or it is aborted, and this is called at each loss.
   */
  onLost?: () => void;
  /** Last, however the request ended. */
  complete?: () => void;
  /** False waits for the answer however long it takes, as an upload always does. */
  hasTimeLimit?: boolean;
  contentType?: string | false;
  processData?: boolean;
  xhr?: () => XMLHttpRequest;
}
