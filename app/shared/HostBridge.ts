import type { HostAnswer, HostChannel, PageArgs, PageChannel, SentArgs } from './channels/types';
import type {
  CaptureSourceOptions,
  CaptureSourceRecord,
  DisplayRecord,
  MediaAccessStatus,
  MediaKind,
} from './records/calls';

export const HOST_BRIDGE_GLOBAL = 'hostBridge';

/** Plain data: a page never gets hold of the transport's own event. */
interface IpcEvent {
  readonly channel: string;
}

export type IpcListener<Channel extends PageChannel> = (event: IpcEvent, ...args: PageArgs<Channel>) => void;

/** A channel that is not on the page's list is refused: `invoke` fails, everything else does nothing. */
export interface Ipc {
  send<Channel extends HostChannel<'send'>>(channel: Channel, ...args: SentArgs<Channel>): void;
  /** Blocks the page until the host has answered. Answers nothing when the host's handler fails. */
  sendSync<Channel extends HostChannel<'sendSync'>>(
    channel: Channel,
    ...args: SentArgs<Channel>
  ): HostAnswer<Channel> | undefined;
  invoke<Channel extends HostChannel<'invoke'>>(
    channel: Channel,
    ...args: SentArgs<Channel>
  ): Promise<HostAnswer<Channel>>;
  on<Channel extends PageChannel>(channel: Channel, listener: IpcListener<Channel>): void;
  once<Channel extends PageChannel>(channel: Channel, listener: IpcListener<Channel>): void;
  removeListener<Channel extends PageChannel>(channel: Channel, listener: IpcListener<Channel>): void;
  removeAllListeners(channel: PageChannel): void;
}

/** Every member that a bridge can have. Each page gets only those that it uses. */
export interface HostBridge {
  process: { arch?: string; platform?: string; type?: 'renderer' };
  ipc: Ipc;
  captureSources: { getSources(options: CaptureSourceOptions): Promise<CaptureSourceRecord[]> };
  screen: { getPrimaryDisplay(): DisplayRecord | undefined };
  mediaAccess: { getMediaAccessStatus(kind: MediaKind): MediaAccessStatus | undefined };
  persistentStorage: { getServer(): string | undefined; setServer(address: string): void };
  renderTopBar(): void;
  updateTitle(title: string): void;
}

export type MainBridge = Omit<HostBridge, 'mediaAccess'>;

/** Nothing outside the desktop host. */
export function findHostBridge(): Partial<HostBridge> | undefined {
  return Reflect.get(globalThis, HOST_BRIDGE_GLOBAL);
}

export function isInsideHost(): boolean {
  return findHostBridge()?.process?.type === 'renderer';
}
