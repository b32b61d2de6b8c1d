/*
 * Gives the call manager what it works with: the socket, notifications, devices, streams, sounds
 * and the log. The views of a call go into the injector rather than into `init`.
 */
import { callManager } from '../call-engine';
import { CallRequestView } from '../calls';
import { loadConferenceView } from '../conference';
import { socketIOManager } from '../connection/socket';
import { injector } from '../core/injector';
import { log } from '../core/logging';
import { soundManager } from '../core/sounds';
import { notificationManager } from '../notifications';
import { loadSettingsView } from '../settings';

/** From now on the page offers calls. To be called before the first chat opens. */
export function startCalls(): void {
  injector.set('call.screens', { loadConferenceView, CallRequestView, loadSettingsView });
  // Both must already be registered, since they are looked up right here.
  const [devices, streams] = [injector.get('device.provider'), injector.get('media.stream.service')];
  callManager.init(socketIOManager, notificationManager, devices, streams, soundManager, log);
}
