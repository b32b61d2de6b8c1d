import type { PageArgs, PageChannel } from '../../../shared/channels';
import { findHostBridge, type Ipc, type IpcListener, type MainBridge } from '../../../shared/HostBridge';

/** The messenger page's bridge; nothing outside the desktop host. */
export function getHostBridge(): MainBridge | undefined {
  return findHostBridge() as MainBridge | undefined;
}

/** Outside the desktop host every channel acts like a refused one. */
export const hostIpc: Pick<Ipc, 'send' | 'sendSync' | 'invoke'> = {
  send: (channel, ...args) => findHostBridge()?.ipc?.send(channel, ...args),
  sendSync: (channel, ...args) => findHostBridge()?.ipc?.sendSync(channel, ...args),
  invoke: (channel, ...args) =>
    findHostBridge()?.ipc?.invoke(channel, ...args) ?? Promise.reject(new Error(`No host answers "${channel}"`)),
};

/** Answers the way to stop listening. */
export function listenToHost<Channel extends PageChannel>(
  channel: Channel,
  listener: (...args: PageArgs<Channel>) => void,
): () => void {
  const ipc = findHostBridge()?.ipc;
  const relay: IpcListener<Channel> = (_event, ...args) => listener(...args);
  ipc?.on(channel, relay);
  return () => ipc?.removeListener(channel, relay);
}
