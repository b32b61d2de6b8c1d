/*
 * Puts a proxy on a free loopback port in front of a server and forwards only what lies beneath a
 * given path, with that path cut off. Plain requests and upgrades to another protocol are relayed
 * separately, but share one decision about what is forwarded and what is a stray.
 */
import { once } from 'node:events';
import { type ClientRequest, createServer, type IncomingMessage, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { pipeline } from 'node:stream';
import { onTestFinished } from 'vitest';
import type { LocalServer } from '../../local-server';

/** The server as a gateway offers it, beneath a path. `strays` are the requests that have lost the path. */
export async function serveBeneath(path: string, server: LocalServer): Promise<{ address: string; strays: string[] }> {
  const strays: string[] = [];
  function passOn({ url = '', method, headers }: IncomingMessage): ClientRequest | undefined {
    // With `/chat` as the path, `/chat/a?b=1` goes on as `/a?b=1`, while `/chat` and `/chatter`
    // are strays.
    if (url.startsWith(`${path}/`)) return request(server.address + url.slice(path.length), { method, headers });
    strays.push(url);
    return undefined;
  }

  const gateway = createServer((near, answer) => {
    const far = passOn(near);
    if (!far) return answer.writeHead(404).end();
    pipeline(near, far, (error) => error && answer.destroy());
    far.on('response', (from) => {
      answer.writeHead(from.statusCode ?? 0, from.headers);
      pipeline(from, answer, () => {});
    });
  });
  gateway.on('upgrade', (near, nearSocket) => {
    const far = passOn(near);
    if (!far) return nearSocket.destroy();
    far.on('error', () => nearSocket.destroy()).end();
    far.on('upgrade', ({ rawHeaders }, farSocket, head) => {
      // Raw headers alternate between name and value: even entries get a colon, odd ones a line
      // break.
      const fields = rawHeaders.map((text, index) => text + (index % 2 ? '\r\n' : ': '));
      nearSocket.write(`HTTP/1.1 101 Switching Protocols\r\n${fields.join('')}\r\n`);
      // Bytes that arrived along with the headers must go first.
      farSocket.unshift(head);
      pipeline(nearSocket, farSocket, () => {});
      pipeline(farSocket, nearSocket, () => {});
    });
  });
  await once(gateway.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => {
    gateway.close();
    // `close` alone only stops new connections.
    gateway.closeAllConnections();
  });
  return { address: `http://127.0.0.1:${(gateway.address() as AddressInfo).port}${path}`, strays };
}
