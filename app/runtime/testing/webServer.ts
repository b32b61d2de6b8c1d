/*
 * Runs a short-lived HTTP or HTTPS server for a test and tells where it can be reached.
 */
import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { selfSignedCertificate } from './selfSignedCertificate';

/** An outside site on the loopback address; a secure one has a certificate that nobody trusts. */
export async function startWebServer(listener: RequestListener, { isSecure = false } = {}) {
  const server = isSecure ? createSecureServer(selfSignedCertificate(), listener) : createServer(listener);
  // Port 0 lets the system pick a free port, which is known only once the server listens; `url` is
  // therefore built after this wait.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return {
    server,
    url: `${isSecure ? 'https' : 'http'}://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close(): void {
      server.close();
      // `close` alone only stops new connections, and a browser's open ones could keep the server
      // alive.
      server.closeAllConnections();
    },
  };
}

export type WebServer = Awaited<ReturnType<typeof startWebServer>>;

export function answerWith(html: string): RequestListener {
  return (_, response) => response.setHeader('Content-Type', 'text/html; charset=utf-8').end(html);
}
