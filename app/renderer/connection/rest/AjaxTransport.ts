import $ from 'jquery';
import { httpType } from '../../core/consts';
import { takeInAnswer } from '../takeIn';
import type { OutgoingRequest, RequestHandler } from './chain';
import { UNREADABLE } from './requests';
import { REQUEST_TIMEOUT_MS } from './statuses';

export type DefaultRequestOptions = Pick<JQuery.AjaxSettings, 'crossDomain' | 'contentType' | 'dataType'>;

/** The end of the chain: it sends the request. */
export class AjaxTransport implements RequestHandler {
  constructor(private readonly defaults?: DefaultRequestOptions) {}

  handle(request: OutgoingRequest): void {
    const { type, url, address, data, headers, contentType, processData, xhr, handle } = request;
    if (handle.isAborted) return;
    const isUpload = data instanceof FormData;
    const isSentAsGiven = isUpload || type === httpType.GET || typeof data !== 'object' || data === null;
    handle.attempt = $.ajax({
      ...this.defaults,
      type,
      url: address,
      data: (isSentAsGiven ? data : JSON.stringify(data)) as JQuery.AjaxSettings['data'],
      headers,
      contentType: contentType ?? this.defaults?.contentType,
      processData,
      xhr,
      cache: false,
      // Otherwise "=?" or "??" in an address turns the request into a script that the page would run.
      jsonp: false,
      timeout: isUpload || request.hasTimeLimit === false ? 0 : REQUEST_TIMEOUT_MS,
      success: (body, statusText, { status }) => {
        if (takeInAnswer(body, url)) request.success(body, statusText, { url: address, status });
        else request.error({ ...UNREADABLE, status });
      },
      error: ({ status, statusText, responseText, responseJSON }, reason, detail) => {
        takeInAnswer(responseJSON, url);
        request.error({ status, statusText, responseText, responseJSON }, reason, detail);
      },
    });
  }
}
