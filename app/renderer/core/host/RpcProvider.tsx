/*
 * Loads the request client of a channel and hands it to the components below through a context.
 * Until it arrives, after a failure and outside the desktop host they see null, so each user of
 * the hooks has to handle that.
 */
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import type { RpcChannel } from '../../../shared/rpc';
import { getRpcClient, type RpcClientOf } from './getRpcClient';

export const RpcContext = createContext<object | null>(null);

/** Renders its children at once; they see the client when it has arrived. */
export function RpcProvider({ channel, children }: { channel: RpcChannel; children?: ReactNode }) {
  const [client, setClient] = useState<object | null>(null);

  useEffect(() => {
    // Keeps a client that arrives after a change of channel or an unmount from replacing the
    // current value.
    let isCurrent = true;
    getRpcClient(channel).then(
      (loaded) => isCurrent && setClient(loaded),
      (error) => console.error('Failed to load the request client', error),
    );
    return () => {
      isCurrent = false;
      setClient(null);
    };
  }, [channel]);

  return <RpcContext value={client}>{children}</RpcContext>;
}

/**
 * The type is asserted, not checked: it holds under a provider of the default channel.
 */
export function useAppRpc() {
  return { rpc: useContext(RpcContext) as RpcClientOf<'default'> | null };
}

export function useExternalRpc() {
  return { rpc: useContext(RpcContext) as RpcClientOf<'external-window'> | null };
}
