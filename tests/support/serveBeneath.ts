import { once } from 'node:events';
import { createServer, type IncomingMessage, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { pipeline } from 'node:stream';
import { onTestFinished } from 'vitest';
import type { LocalServer } from '../../local-server';

/** The server as a gateway offers it, beneath a path. `strays` has the requests that have lost the path. */
export async function serveBeneath(path: string, server: LocalServer): Promise<{ address: string; strays: string[] }> {
  const strays: string[] = [];
  const passOn = ({ url = '', method, headers }: IncomingMessage) => {
    if (url.startsWith(`${path}/`)) return request(server.address + url.slice(path.length), { method, headers }).on('error', () => {});
    strays.push(url);
    return undefined;
  };
  const gateway = createServer((near, answer) => {
    const far = passOn(near);
    if (!far) return answer.writeHead(404).end();
    near.pipe(far);
    far.on('close', () => answer.end()).on('response', (from) => {
      answer.writeHead(from.statusCode ?? 502, from.headers);
      from.pipe(answer);
    });
  });
  gateway.on('upgrade', (near, nearSocket) => {
    const far = passOn(near)?.end();
    if (!far) return nearSocket.destroy();
    far.on('upgrade', ({ rawHeaders }, farSocket, head) => {
      const fields = rawHeaders.map((text, index) => text + (index % 2 ? '\r\n' : ': '));
      nearSocket.write(`HTTP/1.1 101 Switching Protocols\r\n${fields.join('')}\r\n`);
      farSocket.unshift(head);
      pipeline(nearSocket, farSocket, () => {});
      pipeline(farSocket, nearSocket, () => {});
    });
  });
  await once(gateway.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => {
    gateway.close();
    gateway.closeAllConnections();
  });
  return { address: `http://127.0.0.1:${(gateway.address() as AddressInfo).port}${path}`, strays };
}
