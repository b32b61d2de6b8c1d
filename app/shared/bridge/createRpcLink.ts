/*
 * Carries calls and subscriptions of one RPC channel over the host line. A single notice listener
 * serves all subscriptions and finds the subscriber by id.
 */
import { IpcRpcEvent } from '../channels';
import type { RpcChannel, RpcLink, RpcOutcome } from '../rpc/protocol';
import type { HostLine } from './HostLine';

export function createRpcLink(host: HostLine, channel: RpcChannel): RpcLink {
  const subscribers = new Map<string, (outcome: RpcOutcome) => void>();

  host.on(IpcRpcEvent.notice, ({ id, ...outcome }) => {
    const subscriber = subscribers.get(id);
    // An error is the last notice: the entry goes first, so a later stop finds nothing and sends
    // no `unsubscribe`.
    if (outcome.error) subscribers.delete(id);
    subscriber?.(outcome);
  });

  return {
    channel,
    call: (kind, path, input) => host.invoke(IpcRpcEvent.call, { channel, kind, path, input }),
    subscribe(path, input, onNotice) {
      // Random, so that a late notice for the document before a reload matches nothing in the new one.
      const id = crypto.randomUUID();
      // Entered before the request goes out, so even the first notice finds its subscriber.
      subscribers.set(id, onNotice);
      host.send(IpcRpcEvent.subscribe, { channel, id, path, input });
      return () => {
        if (subscribers.delete(id)) host.send(IpcRpcEvent.unsubscribe, id);
      };
    },
  };
}
