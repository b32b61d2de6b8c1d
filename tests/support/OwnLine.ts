import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { pipeline, Transform } from 'node:stream';
import type { LocalServer } from '../../local-server';

/** The way from one installation to the server. The others keep theirs when it is cut or slow. */
export class OwnLine {
  delayMs = 0;
  /** It takes everything and passes nothing on. Neither end notices, until it is cut. */
  isDead = false;
  private isCut = false;
  private readonly sockets = new Set<Socket>();
  private readonly listener = createServer((near) => this.join(near));

  private constructor(private readonly serverPort: number) {}

  static async open({ address }: LocalServer): Promise<OwnLine> {
    const line = new OwnLine(Number(new URL(address).port));
    await new Promise<void>((resolve) => line.listener.listen(0, '127.0.0.1', resolve));
    return line;
  }

  get address(): string {
    return `http://127.0.0.1:${(this.listener.address() as AddressInfo).port}`;
  }

  cut(): void {
    this.isCut = true;
    for (const socket of this.sockets) socket.destroy();
  }

  restore(): void {
    this.isCut = false;
    this.isDead = false;
  }

  close(): void {
    this.cut();
    this.listener.close();
  }

  private join(near: Socket): void {
    if (this.isCut) {
      near.destroy();
      return;
    }
    const far = connect(this.serverPort, '127.0.0.1');
    for (const socket of [near, far]) {
      this.sockets.add(socket);
      socket.on('close', () => this.sockets.delete(socket));
    }
    const end = () => {
      near.destroy();
      far.destroy();
    };
    pipeline(near, this.delay(), far, end);
    pipeline(far, this.delay(), near, end);
  }

  private delay(): Transform {
    return new Transform({
      transform: (chunk, _encoding, done) => {
        if (this.isDead) done();
        else setTimeout(() => done(null, chunk), this.delayMs);
      },
    });
  }
}
