/*
 * Builds the `ipc` object that a page's scripts use, on top of `HostLine`. Each call is first
 * compared with the page's list, and accepted listeners are kept as registrations, so that they
 * can be found again by channel and function when the page removes them.
 */
import { isListed, type PageChannel } from '../channels';
import type { Ipc, IpcListener } from '../HostBridge';
import type { HostLine } from './HostLine';

interface Registration {
  channel: PageChannel;
  listener: unknown;
  stop(): void;
}

/** The page's access to the channels on its list. The host checks again; this only spares it the traffic. */
export function createIpc(host: HostLine): Ipc {
  const registrations = new Set<Registration>();
  const registeredOn = (channel: PageChannel) => [...registrations].filter((entry) => entry.channel === channel);

  function remove(registration: Registration | undefined): void {
    // `delete` is true only the first time, so `stop` runs once however often a registration is
    // removed.
    if (registration && registrations.delete(registration)) registration.stop();
  }

  function add<Channel extends PageChannel>(channel: Channel, listener: IpcListener<Channel>, isOnce: boolean): void {
    if (!isListed(host.page, 'listen', channel)) return;
    const stop = host.on(channel, (...args) => {
      // Removed before the call, so a listener that throws is still gone afterwards.
      // `registration` is assigned below, which is early enough as long as the transport delivers
      // nothing during `on` itself.
      if (isOnce) remove(registration);
      listener({ channel }, ...args);
    });
    const registration = { channel, listener, stop };
    registrations.add(registration);
  }

  return {
    send(channel, ...args) {
      if (isListed(host.page, 'send', channel)) host.send(channel, ...args);
    },
    sendSync: (channel, ...args) =>
      isListed(host.page, 'sendSync', channel) ? host.sendSync(channel, ...args) : undefined,
    async invoke(channel, ...args) {
      if (!isListed(host.page, 'invoke', channel)) throw new Error(`This page may not use the channel "${channel}"`);
      return host.invoke(channel, ...args);
    },
    on: (channel, listener) => add(channel, listener, false),
    once: (channel, listener) => add(channel, listener, true),
    // A function added twice has two registrations; one call removes the later of them.
    removeListener: (channel, listener) =>
      remove(registeredOn(channel).findLast((entry) => entry.listener === listener)),
    removeAllListeners: (channel) => registeredOn(channel).forEach(remove),
  };
}
