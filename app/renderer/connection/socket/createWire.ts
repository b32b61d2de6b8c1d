import { appStateManager } from '../../core/app-state';
import { config } from '../../core/config';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { CLIENT_ERROR, type RequestFailure, userApiService } from '../rest';
import { socketTarget } from './socketTarget';

/** What both generations of the realtime client have in common. */
export interface Wire {
  readonly connected: boolean;
  /** Newer client only: false once it has stopped reconnecting by itself. */
  readonly active?: boolean;
  /** Packets that the client keeps for the next connection, where they would precede the login. */
  sendBuffer: unknown[];
  on(event: string, listener: (...values: unknown[]) => void): unknown;
  emit(event: string, ...values: unknown[]): unknown;
  open(): unknown;
  close(): unknown;
}

const OPTIONS = { transports: ['websocket'], upgrade: false, forceNew: true, autoConnect: false };

function isVersionKnown(): boolean {
  const instances = appStateManager.getSpecifiedSystemInfo();
  return Array.isArray(instances) && instances.some((instance) => instance?.status === 'UP' && instance.version);
}

/** Fails while the server cannot say. A server that has no such record at all is an old one. */
async function learnServerVersion(): Promise<void> {
  const server = config.APIHost;
  let hasNoRecord = false;
  try {
    await userApiService.systemInfo((services) => {
      if (config.APIHost !== server || !Array.isArray(services)) return;
      appStateManager.setSystemInfo(services);
      hasNoRecord = appStateManager.getSpecifiedSystemInfo() === undefined;
    });
  } catch (failure) {
    hasNoRecord = (failure as RequestFailure).status === CLIENT_ERROR.NOT_FOUND;
  }
  if (!hasNoRecord && !isVersionKnown()) throw new Error('the server has not told its version');
}

/** A client, not yet opened, of the generation that the server speaks. Only that one is loaded. */
export async function createWire(address: string): Promise<Wire> {
  if (!isVersionKnown()) await learnServerVersion();
  const { url, path } = socketTarget(address, '/socket.io');
  return compareAvailabilityFeatures(MIN_SERVER_VERSION.NEW_SOCKETS)
    ? (await import('socket.io-client')).io(url, { ...OPTIONS, path })
    : (await import('socket.io-client-v2')).default(url, { ...OPTIONS, path });
}
