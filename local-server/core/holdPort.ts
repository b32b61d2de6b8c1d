import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';

const LOOPBACK = '127.0.0.1';

/**
 * Keeps the port from every program that asks for any free one, while whoever connects to it is refused as if nobody had
 * it: a line that leaves from a port occupies it without listening. Gives the way to let go.
 */
export async function holdPort(port: number): Promise<() => void> {
  const far = createServer().unref().listen(0, LOOPBACK);
  await once(far, 'listening');
  const { port: farPort } = far.address() as AddressInfo;
  const line = connect({ host: LOOPBACK, port: farPort, localAddress: LOOPBACK, localPort: port });
  // Without the line the port is only as safe as any other.
  await once(line.unref(), 'connect').catch(() => {});
  return () => {
    line.destroy();
    far.close();
  };
}
