/*
 * Tells from a request's url and service whether its refusal comes by code, whether its answer
 * brings tokens and whether it needs one itself.
 */
import { config } from '../../core/config';
import type { RequestRecord } from './requests';

/**
 * The word must end there: "/signin/link/x" and "/user/signin?a" match, "/signins" does not.
 */
const SIGN_IN_PATH = /^\/(?:user\/)?signin(?:[/?]|$)/;
const SIGN_IN_BY_KEY_PATH = '/user/login/nerlo';
const OTHER_OPEN_PATH = /^\/(?:otp|link|test|lang)(?:[/?]|$)/;

export const SIGN_OUT_PATH = '/user/signout';

/** These answer a refusal with status 200: only the body's code tells. */
export function answersByCode({ url }: RequestRecord): boolean {
  return SIGN_IN_PATH.test(url);
}

export function issuesTokens(request: RequestRecord): boolean {
  return answersByCode(request) || request.url === SIGN_IN_BY_KEY_PATH;
}

export function needsToken(request: RequestRecord): boolean {
  return !(
    issuesTokens(request) ||
    OTHER_OPEN_PATH.test(request.url) ||
    request.service === config.APISystemServiceEndpoint
  );
}
