/*
 * Finds the link that the host has put on the page and makes a typed client for its channel.
 */
import { isInsideHost } from '../../../shared/HostBridge';
import {
  contracts,
  createRpcClient,
  RPC_LINK_GLOBAL,
  type RpcChannel,
  type RpcClient,
  type RpcLink,
} from '../../../shared/rpc';

export type RpcClientOf<Channel extends RpcChannel> = RpcClient<(typeof contracts)[Channel]>;

/**
 * One client per link, so repeated calls share it. The weak key lets a client go together with its
 * link.
 */
const clients = new WeakMap<RpcLink, unknown>();

/** Null outside the desktop host. Fails when the page's bridge has no link for the channel. */
export async function getRpcClient<Channel extends RpcChannel>(channel: Channel): Promise<RpcClientOf<Channel> | null> {
  if (!isInsideHost()) return null;
  const link: RpcLink | undefined = Reflect.get(globalThis, RPC_LINK_GLOBAL);
  // A missing link fails here as well, since its channel is then undefined.
  if (link?.channel !== channel) throw new Error(`This page has no link for the channel "${channel}"`);
  if (!clients.has(link)) clients.set(link, createRpcClient(contracts[channel], link));
  return clients.get(link) as RpcClientOf<Channel>;
}
