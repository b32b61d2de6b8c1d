import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { offlineManager } from '../offline';
import { queryClient, readChangesAgain } from '../query';
import { loginUserManager } from '../session';
import { outbox, socketIOManager } from '../socket';
import { availabilityFeaturesQuery } from '../system';

function forgetAnswersAndRetries(): void {
  offlineManager.forgetRetries();
  queryClient.getMutationCache().clear();
  // The server info is reset rather than removed: that tells its lasting reader, which asks again.
  const { queryKey } = availabilityFeaturesQuery;
  queryClient.removeQueries({ predicate: (query) => query.queryKey[0] !== queryKey[0] });
  void queryClient.resetQueries({ queryKey });
}

/** Sees to it that nothing cached or queued outlives its user, its server or its time. Answers the way to stop. */
export function followSessionAndServer(): () => void {
  const stopFollowingSession = loginUserManager.onSessionEnd(() => {
    // Another user has taken over, and no logout will close the connection that is logged in as the one before.
    if (loginUserManager.getUserId()) socketIOManager.disconnect();
    outbox.endSession();
    forgetAnswersAndRetries();
  });
  eventBus.on(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED, forgetAnswersAndRetries);
  channel('socket-channel').on(SOCKET_IS_BACK, readChangesAgain);
  return () => {
    stopFollowingSession();
    channel('socket-channel').off(SOCKET_IS_BACK, readChangesAgain);
    eventBus.off(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED, forgetAnswersAndRetries);
  };
}
