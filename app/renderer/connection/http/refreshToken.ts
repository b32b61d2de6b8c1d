import { log } from '../../core/logging';
import { webApiHolder } from '../rest';

let tokenRefreshPromise: Promise<unknown> | undefined;

/** One refresh for all typed requests, itself joined with any that the legacy layer or the socket has started. */
export function refreshToken(): Promise<unknown> {
  tokenRefreshPromise ??= refreshThroughLegacyClient().finally(() => {
    tokenRefreshPromise = undefined;
  });
  return tokenRefreshPromise;
}

async function refreshThroughLegacyClient(): Promise<unknown> {
  await webApiHolder.waitUntilReady();
  const { authApiService } = webApiHolder.requireClient();
  try {
    return await authApiService.refresh();
  } catch (error) {
    log.error('[Token refresh] Failed while trying to refresh access token');
    throw error;
  }
}
