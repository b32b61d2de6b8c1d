import type { ReactNode } from 'react';
import { ComposeChildren, Subviews } from '../components/islands';
import { ContextMenuProvider } from '../components/kit/context-menu';
import { ToastsProvider } from '../components/kit/toasts';
import { CryptographyProvider } from '../core/cipher';
import { RPC_CHANNEL, RpcProvider } from '../core/host';

/** The providers around the page's one component root, outermost first. Every island renders inside all of them. */
export function AppInitializer({ children }: { children: ReactNode }) {
  return (
    <ComposeChildren>
      <RpcProvider channel={RPC_CHANNEL.DEFAULT} />
      <CryptographyProvider />
      <ContextMenuProvider />
      <ToastsProvider />
      <Subviews />
      {children}
    </ComposeChildren>
  );
}
