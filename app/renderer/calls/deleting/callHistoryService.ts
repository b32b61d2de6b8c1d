import { BaseApiService, type DataCallback, type ErrorCallback } from '../../connection/rest';

/** "id=a1&id=b2", in the order of the list. */
export function idQuery(ids: string[]): string {
  return ids.map((id) => `id=${encodeURIComponent(id)}`).join('&');
}

/** What it deletes leaves the screens only when the server announces it, on all devices of the user. */
class CallHistoryServiceClass extends BaseApiService {
  deleteCallHistory(query: string, success?: DataCallback, error?: ErrorCallback) {
    return this.deleteRequest(`/user/callHistory?${query}`, success, error);
  }

  deleteAllCallHistory(_none?: unknown, success?: DataCallback, error?: ErrorCallback) {
    return this.deleteRequest('/user/callHistory', success, error);
  }

  deleteConference(query: string, success?: DataCallback, error?: ErrorCallback) {
    return this.deleteRequest(`/conference?${query}`, success, error);
  }
}

export const CallHistoryService = new CallHistoryServiceClass();
