/*
 * Sends the answers to join requests: for one by its id, for several by a list of ids, or for a
 * whole room with exceptions. The methods hand their trailing `outcome` arguments on to
 * `postRequest` and touch no list or counter themselves.
 */
import { BaseApiService, type Outcome, safePath } from '../../../connection/rest';

type Exclusions = readonly string[] | null | undefined;

/** What an answer did to the list and the counter arrives as a socket event. */
class AccessRequestApiService extends BaseApiService {
  acceptSingleRequest(requestId: string, ...outcome: Outcome) {
    return this.postRequest(safePath`/request/${requestId}/accept`, undefined, ...outcome);
  }

  rejectSingleRequest(requestId: string, ...outcome: Outcome) {
    return this.postRequest(safePath`/request/${requestId}/reject`, undefined, ...outcome);
  }

  acceptMultipleRequests(ids: readonly string[], ...outcome: Outcome) {
    return this.postRequest('/request/accept', { ids }, ...outcome);
  }

  rejectMultipleRequests(ids: readonly string[], ...outcome: Outcome) {
    return this.postRequest('/request/reject', { ids }, ...outcome);
  }

  /**
   * Without `excludeIds` no body is sent, while an empty array is truthy and still goes out as `{
   * excludeIds: [] }`.
   */
  acceptAllRequests(chatId: string, excludeIds?: Exclusions, ...outcome: Outcome) {
    return this.postRequest(
      safePath`/request/${chatId}/acceptAll`,
      excludeIds ? { excludeIds } : undefined,
      ...outcome,
    );
  }

  rejectAllRequests(chatId: string, excludeIds?: Exclusions, ...outcome: Outcome) {
    return this.postRequest(safePath`/request/${chatId}/clear`, excludeIds ? { excludeIds } : undefined, ...outcome);
  }
}

export const AccessRequestService = new AccessRequestApiService();
