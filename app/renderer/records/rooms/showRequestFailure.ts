/*
 * Reports a failed request by the server's own error code, or else by its HTTP status.
 */
import type { RequestFailure } from '../../connection/rest';
import { handleAPIErrors } from '../../core/alerts';

export function showRequestFailure({ responseJSON, status }: RequestFailure): void {
  handleAPIErrors(responseJSON?.errCode ?? status);
}
