import type { Rect } from '../../../runtime/api';

export const RECORD_BYTES = 40;
export const Device = { runningState: 0n, keyboard: 1n, mouse: 2n } as const;

/** A normalised coordinate runs from 0 to this, both edges included. */
const SCALE = 1_000_000n;

/** Five signed 64-bit integers, little-endian: device, action, and three fields that depend on the device. */
export class RemoteControlPipeMessage {
  /** Also asks the input service to release every key and button. */
  static readonly release = RemoteControlPipeMessage.of(Device.runningState, 0n);
  static readonly running = RemoteControlPipeMessage.of(Device.runningState, 1n);

  constructor(readonly bytes: Buffer) {}

  static of(...fields: bigint[]): RemoteControlPipeMessage {
    const bytes = Buffer.alloc(RECORD_BYTES);
    for (const [position, field] of fields.entries()) bytes.writeBigInt64LE(BigInt.asIntN(64, field), position * 8);
    return new RemoteControlPipeMessage(bytes);
  }

  /** Nothing unless the peer sent exactly the bytes of one record. */
  static fromCommand(command: number[]): RemoteControlPipeMessage | undefined {
    const isRecord = command.length === RECORD_BYTES && command.every((value) => value === (value & 255));
    return isRecord ? new RemoteControlPipeMessage(Buffer.from(command)) : undefined;
  }

  get command(): number[] {
    return [...this.bytes];
  }

  get device(): bigint {
    return this.field(0);
  }

  get action(): number {
    return Number(this.field(1));
  }

  get scancode(): number {
    return Number(this.field(2));
  }

  get x(): bigint {
    return this.field(2);
  }

  get y(): bigint {
    return this.field(3);
  }

  get scroll(): bigint {
    return this.field(4);
  }

  isInside(rect: Rect): boolean {
    return this.relativeTo(rect).every((value) => value === limited(value));
  }

  normalisedIn(rect: Rect): RemoteControlPipeMessage {
    const [x, y] = this.relativeTo(rect);
    return this.at(limited(x), limited(y));
  }

  mappedOnto({ x, y, width, height }: Rect): RemoteControlPipeMessage {
    return this.at((this.x * whole(width)) / SCALE + whole(x), (this.y * whole(height)) / SCALE + whole(y));
  }

  private relativeTo({ x, y, width, height }: Rect): [bigint, bigint] {
    return [((this.x - whole(x)) * SCALE) / whole(width), ((this.y - whole(y)) * SCALE) / whole(height)];
  }

  private at(x: bigint, y: bigint): RemoteControlPipeMessage {
    return RemoteControlPipeMessage.of(this.device, this.field(1), x, y, this.scroll);
  }

  private field(position: number): bigint {
    return this.bytes.readBigInt64LE(position * 8);
  }
}

function whole(pixels: number): bigint {
  return BigInt(Math.round(pixels));
}

function limited(value: bigint): bigint {
  if (value < 0n) return 0n;
  return value > SCALE ? SCALE : value;
}
