/*
 * Offers one method for each HTTP verb to the service classes. The methods only gather their
 * arguments into a request record, which `send` passes to the current client. The error callback
 * travels in that record untouched, while the success callback is wrapped so that it gets the
 * unwrapped data.
 */
import { httpType } from '../../core/consts';
import { asRecord } from '../session';
import type { RequestHandle } from './RequestHandle';
import type { ErrorCallback, HttpMethod, RequestRecord } from './requests';
import { webApiHolder } from './webApiHolder';

/** Gets the envelope's `data`, or the whole answer when that has none. */
export type DataCallback<Data = unknown> = (data: Data) => void;

/** The two callbacks with which the arguments of a service call end. */
export type Outcome<Data = unknown> = [success?: DataCallback<Data>, error?: ErrorCallback];

type Headers = Record<string, string>;

/** The base of the callback-style services. They keep no state: each request goes to the current client. */
export class BaseApiService {
  getRequest<Data>(url: string, success?: DataCallback<Data>, error?: ErrorCallback, service?: string) {
    return this.send({ type: httpType.GET, url, error, service }, success);
  }

  getRequestOptionsHeaders<Data>(
    url: string,
    headers: Headers,
    success?: DataCallback<Data>,
    error?: ErrorCallback,
    service?: string,
  ) {
    return this.send({ type: httpType.GET, url, headers, error, service }, success);
  }

  postRequest<Data>(url: string, data: unknown, success?: DataCallback<Data>, error?: ErrorCallback, service?: string) {
    return this.send({ type: httpType.POST, url, data, error, service }, success);
  }

  postRequestOptionsHeaders<Data>(
    url: string,
    headers: Headers,
    data: unknown,
    success?: DataCallback<Data>,
    error?: ErrorCallback,
    service?: string,
  ) {
    // The body becomes a JSON text here, whereas `postRequest` hands the value over as it is.
    return this.send({ type: httpType.POST, url, headers, data: JSON.stringify(data), error, service }, success);
  }

  putRequest<Data>(url: string, data: unknown, success?: DataCallback<Data>, error?: ErrorCallback, service?: string) {
    return this.send({ type: httpType.PUT, url, data, error, service }, success);
  }

  deleteRequest<Data>(url: string, success?: DataCallback<Data>, error?: ErrorCallback, service?: string) {
    return this.send({ type: httpType.DELETE, url, error, service }, success);
  }

  postFormDataRequest<Data>(
    url: string,
    data: FormData,
    success?: DataCallback<Data>,
    error?: ErrorCallback,
    onProgress?: (fractionSent: number) => void,
    service?: string,
    type: HttpMethod = httpType.POST,
  ) {
    const xhr = () => {
      const request = new XMLHttpRequest();
      // The listener has to be on the upload part of the request: its own progress events tell of
      // the answer coming in.
      request.upload.addEventListener('progress', ({ lengthComputable, loaded, total }) => {
        // With an unknown length `total` is 0 and the fraction would be meaningless. With 30 of
        // 120 bytes sent it is 0.25.
        if (lengthComputable) onProgress?.(loaded / total);
      });
      return request;
    };
    // The form must stay unprocessed and the content type unset, since the browser adds the
    // multipart boundary itself.
    return this.send({ type, url, data, error, service, contentType: false, processData: false, xhr }, success);
  }

  /**
   * The returned handle resolves with the whole body; only the callback gets the unwrapped data.
   */
  protected send<Data>(record: RequestRecord, success?: DataCallback<Data>): RequestHandle {
    return webApiHolder.requireClient().request({
      ...record,
      success: (body) => {
        // Falsy data counts as none: `{ code: 1, data: 0 }` is handed on whole.
        if (typeof success === 'function') success((asRecord(body).data || body) as Data);
      },
    });
  }
}
