import type { ReactNode } from 'react';
import { ComposeChildren, Subviews } from '../components/islands';
import { CryptographyProvider } from '../core/cipher';
import { RPC_CHANNEL, RpcProvider } from '../core/host';

/** The providers around the page's one component root, outermost first. Every island renders inside all of them. */
export function AppInitializer({ children }: { children: ReactNode }) {
  return (
    <ComposeChildren>
      <RpcProvider channel={RPC_CHANNEL.DEFAULT} />
      <CryptographyProvider />
      <Subviews />
      {children}
    </ComposeChildren>
  );
}
