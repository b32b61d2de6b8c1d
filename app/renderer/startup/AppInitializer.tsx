/*
 * Wraps the page's component tree in the contexts that it needs: connection, host calls,
 * encryption, menus and toasts. The providers are listed flat, and ComposeChildren nests them in
 * that order.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { ComposeChildren, Subviews } from '../components/islands';
import { ContextMenuProvider } from '../components/kit/context-menu';
import { ToastsProvider } from '../components/kit/toasts';
import { OfflineProvider } from '../connection/offline';
import { queryClient } from '../connection/query';
import { SocketErrorProvider, SocketProvider } from '../connection/socket';
import { AvailabilityFeaturesProvider } from '../connection/system';
import { CryptographyProvider } from '../core/cipher';
import { RPC_CHANNEL, RpcProvider } from '../core/host';

/** The providers around the page's one component root, outermost first. Every island renders inside all of them. */
export function AppInitializer({ children }: { children: ReactNode }) {
  // The order matters: a provider can use the contexts of those listed before it, but not of those
  // after it. The children come last and so see all of them.
  return (
    <ComposeChildren>
      <OfflineProvider />
      <QueryClientProvider client={queryClient} />
      <RpcProvider channel={RPC_CHANNEL.DEFAULT} />
      <AvailabilityFeaturesProvider />
      <CryptographyProvider />
      <SocketProvider />
      <SocketErrorProvider />
      <ContextMenuProvider />
      <ToastsProvider />
      <Subviews />
      {children}
    </ComposeChildren>
  );
}
