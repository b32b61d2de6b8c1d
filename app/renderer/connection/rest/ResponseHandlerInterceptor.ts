/*
 * Wraps the two callbacks of a passing request and sends a copy with the wrapped ones on. An
 * answer that came as a success can still end as an error, by the code in its envelope or because
 * the server has changed meanwhile.
 */
import { config } from '../../core/config';
import { responsecodeSucceed, responsecodeTokenInvalid } from '../../core/consts';
import { log } from '../../core/logging';
import { asRecord } from '../session';
import type { Interceptor, OutgoingRequest, RequestHandler } from './chain';
import { answersByCode, issuesTokens } from './paths';
import { type ErrorCallback, OUTDATED, type SuccessCallback } from './requests';
import { CLIENT_ERROR } from './statuses';

const INVALID_TOKEN = 'Invalid Token error';

/** Decides which of the request's callbacks an answer goes to. */
export class ResponseHandlerInterceptor implements Interceptor {
  handle(request: OutgoingRequest, next: RequestHandler): void {
    // Noted when the request leaves, for comparison with the host at the time of the answer.
    const server = config.APIHost;

    const success: SuccessCallback = (body, statusText, response) => {
      const envelope = asRecord(body);
      if (issuesTokens(request) && config.APIHost !== server) {
        // The page has moved on; stored now, these tokens would pass for the new server's.
        request.error(OUTDATED);
      } else if (!answersByCode(request) || envelope.code === responsecodeSucceed) {
        request.success(body, statusText, response);
      } else {
        if (envelope.code === responsecodeTokenInvalid) log.error(INVALID_TOKEN);
        request.error(envelope, statusText, response);
      }
    };

    const error: ErrorCallback = (failure, statusText, detail) => {
      const isUnauthorized = failure.status === CLIENT_ERROR.UNAUTHORIZED;
      if (isUnauthorized) log.error(INVALID_TOKEN);
      // `TokenInterceptor` sets `unauthorized` on the way down, so it must come earlier in the
      // chain. A repeated request has none, and its 401 ends as an error.
      if (isUnauthorized && request.unauthorized) request.unauthorized();
      else request.error(failure, statusText, detail);
    };

    next.handle({ ...request, success, error });
  }
}
