import { followSessionAndServer, pointAtServer } from '../connection/lifecycle';
import { offlineManager } from '../connection/offline';
import { queryClient } from '../connection/query';
import { loginUserManager } from '../connection/session';
import { keepAliveManager, socketIOManager } from '../connection/socket';
import { availabilityFeaturesQuery } from '../connection/system';
import { unsentMessages } from '../message-actions';
import { followServer } from '../records';
import { targetChoice } from '../records/chats';

const NEWEST_SERVER = { version: '1.11.0', artifact: '', name: '', group: '', time: '' };

/** Session, REST layers and socket of a stage, signed out. Answers the way to take them down. */
export function connectStage(server: string, hasServer: boolean): () => void {
  loginUserManager.init();
  pointAtServer(server);
  keepAliveManager.init();
  offlineManager.init();
  // Where nobody listens, the question would only fill the console with failures.
  if (!hasServer) queryClient.setQueryData(availabilityFeaturesQuery.queryKey, NEWEST_SERVER);
  const stopFollowing = followSessionAndServer();
  const stopRecords = followServer();
  const stopUnsent = unsentMessages.start();
  const stopChoice = targetChoice.start();

  return () => {
    stopChoice();
    stopUnsent();
    stopRecords();
    keepAliveManager.handleUserLogout();
    socketIOManager.stopListening();
    offlineManager.stopListening();
    loginUserManager.clear();
    loginUserManager.stopListening();
    stopFollowing();
    queryClient.clear();
  };
}
