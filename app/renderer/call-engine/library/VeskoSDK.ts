import type { Camera } from './devices/Camera';
import { DeviceRegistry } from './devices/DeviceRegistry';
import type { Microphone } from './devices/Microphone';
import type { Screen } from './devices/Screen';
import { orAbort } from './orAbort';
import type { SessionListener } from './SessionListener';
import { SessionOptions } from './SessionOptions';
import type { Session } from './session/Session';
import type { AudioSupplier, VideoSupplier } from './streams/MediaStream';
import { LOCAL_LABEL, MediaStream } from './streams/MediaStream';
import { globalOptions, VeskoSDKOptions } from './VeskoSDKOptions';

const UUID = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}';
const CONFERENCE_URI = new RegExp(`^https?://[^/]+/${UUID}/${UUID}/?$`);

let deviceRegistry: DeviceRegistry | undefined;

/** The client of the conference media service. No operation uses `this`, so each may be passed on alone. */
export const VeskoSDK = {
  /** The application's own slot; the library neither fills nor reads it. */
  sessions: undefined as Map<string, Session> | undefined,

  /**
   * Throws when the engine lacks what calls need. Resolves when the devices are listed; that can be put off until
   * `mayList` has resolved, and calls work before.
   */
  initialize(options?: VeskoSDKOptions, mayList?: Promise<unknown>): Promise<void> {
    if (typeof RTCPeerConnection !== 'function' || !navigator.mediaDevices) {
      throw new Error('The engine offers no media connections');
    }
    if (!options) console.warn('VeskoSDK: You should pass `options` argument into VeskoSDK.initialize(options) method');
    globalOptions.current = new VeskoSDKOptions(options);
    deviceRegistry ??= new DeviceRegistry();
    const registry = deviceRegistry;
    return mayList ? mayList.then(() => registry.update()) : registry.update();
  },

  getOptions(): VeskoSDKOptions | undefined {
    return globalOptions.current;
  },

  getDeviceRegistry(): DeviceRegistry {
    if (!deviceRegistry) throw new Error('VeskoSDK is not initialized');
    return deviceRegistry;
  },

  /** @deprecated Ask the device registry. */
  getMicrophones(): Microphone[] {
    warnOfDeprecation('getMicrophones()');
    return VeskoSDK.getDeviceRegistry().getMicrophones();
  },

  /** @deprecated Ask the device registry. */
  getCameras(): Camera[] {
    warnOfDeprecation('getCameras()');
    return VeskoSDK.getDeviceRegistry().getCameras();
  },

  /** @deprecated Ask the device registry. */
  getScreen(): Screen | null {
    warnOfDeprecation('getScreen()');
    return VeskoSDK.getDeviceRegistry().getScreen();
  },

  createMediaStream(audioSupplier?: AudioSupplier | null, videoSupplier?: VideoSupplier | null): MediaStream {
    if (!audioSupplier && !videoSupplier) {
      throw new Error(
        `Can't create MediaStream of \`${audioSupplier}\` audio supplier and \`${videoSupplier}\` video supplier`,
      );
    }
    return new MediaStream(LOCAL_LABEL, audioSupplier ?? null, videoSupplier ?? null);
  },

  /**
   * Resolves once the conference and its participants are known. A malformed address throws at once. Nothing of a join
   * that `signal` ends goes on: it would take the user's place from another device.
   */
  join(uri: string, token: string, options: SessionOptions, signal?: AbortSignal): Promise<Session> {
    checkUri(uri);
    const opening = openSession([uri, token, null, new SessionOptions(options)], signal);
    return signal ? orAbort(opening, signal, VeskoSDK.exit2) : opening;
  },

  /** Whether the service has an open way to the one whose token this is, here or on another device. */
  async isOnline(uri: string, token: string): Promise<boolean> {
    const { Session } = await import('./session/Session');
    return Session.isOnline(uri, token);
  },

  /** @deprecated Use `join`, then `setListener`. */
  join2(uri: string, token: string, listener: Partial<SessionListener> | null): Promise<Session> {
    warnOfDeprecation('join2(uri, token, listener)');
    checkUri(uri);
    const options = new SessionOptions();
    options.setUseVp9ForSendingVideo(null);
    return openSession([uri, token, listener, options]);
  },

  exit2(session?: Session | null): void {
    session?.close();
  },
};

function checkUri(uri: string): void {
  if (!CONFERENCE_URI.test(uri)) throw new Error('Conference URI is malformed');
}

/** Most starts of the messenger see no call, so session and connection are loaded by the first. */
async function openSession(values: ConstructorParameters<typeof Session>, signal?: AbortSignal): Promise<Session> {
  const { Session } = await import('./session/Session');
  signal?.throwIfAborted();
  const session = new Session(...values);
  const stop = () => session.close();
  signal?.addEventListener('abort', stop, { once: true });
  return session.open().finally(() => signal?.removeEventListener('abort', stop));
}

function warnOfDeprecation(operation: string): void {
  console.warn(`VeskoSDK: VeskoSDK.${operation} is deprecated and will be removed in the Vesko Web SDK 6.0.0`);
}
