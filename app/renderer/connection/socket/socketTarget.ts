import { withoutLastSlash } from '../../core/config';

/**
 * What a realtime client must be told to join the namespace that ends the address. The client would take all of the
 * address's path for the namespace, so the server's own part of it goes before the path of the transport.
 */
export function socketTarget(address: string, transportPath: string): { url: string; path: string } {
  const { origin, pathname } = new URL(address);
  const namespaceAt = pathname.lastIndexOf('/');
  return {
    url: origin + pathname.slice(namespaceAt),
    path: withoutLastSlash(pathname.slice(0, namespaceAt)) + transportPath,
  };
}
