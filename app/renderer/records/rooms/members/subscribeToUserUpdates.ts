import { socketIOManager } from '../../../connection/socket';
import { channel, SOCKET_IS_BACK } from '../../../core/bus';
import { MIN_SERVER_VERSION, SUBSCRIBE_USER_UPDATES_STATE } from '../../../core/consts';
import { compareAvailabilityFeatures } from '../../../core/helpers';

const { SUBSCRIBE, UNSUBSCRIBE } = SUBSCRIBE_USER_UPDATES_STATE;

const subscriptions = new Set<() => void>();

/**
 * Has the server push the presence and profiles of a room's members, and answers the way to end that. Unsubscribing
 * names no room and ends them all, as does a lost connection: so those that remain are sent again.
 */
export function subscribeToUserUpdates(roomID: string): () => void {
  if (!compareAvailabilityFeatures(MIN_SERVER_VERSION.SUBSCRIBE)) return () => {};
  const send = () => socketIOManager.emit(SUBSCRIBE, { roomID });
  subscriptions.add(send);
  channel('socket-channel').on(SOCKET_IS_BACK, send);
  send();

  return () => {
    if (!subscriptions.delete(send)) return;
    channel('socket-channel').off(SOCKET_IS_BACK, send);
    socketIOManager.emit(UNSUBSCRIBE, {});
    for (const renew of subscriptions) renew();
  };
}
