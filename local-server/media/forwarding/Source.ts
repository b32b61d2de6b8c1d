export type MediaKind = 'audio' | 'video';

/** Ticks of a packet's timestamp per millisecond. */
export const CLOCK_RATE = { audio: 48, video: 90 };

const KEY_FRAME_PAUSE_MS = 300;

export interface Numbered {
  sequenceNumber: number;
  timestamp: number;
  marker: boolean;
  payload: Buffer;
}

export interface Packet extends Numbered {
  layer: Layer;
}

/** One run of packets whose numbers belong together: a voice, or one quality of a picture. */
export class Layer {
  /** Pixels, known from its first key frame on. */
  area = 0;
  lastPacketAt = 0;
  private lastRequestAt = -Infinity;

  constructor(
    readonly bitrate = 0,
    private readonly makeKeyFrame = () => {},
  ) {}

  requestKeyFrame(): void {
    if (performance.now() - this.lastRequestAt < KEY_FRAME_PAUSE_MS) return;
    this.lastRequestAt = performance.now();
    this.makeKeyFrame();
  }
}

type Stop = () => void;

/** Starts to feed the source and returns the way to stop. */
export type Producer = (source: Source) => Stop;

/** Sound or picture that can be listened to. A producer runs only while somebody listens. */
export class Source {
  readonly layers = new Set<Layer>();
  private readonly listeners = new Set<(packet: Packet) => void>();
  private producer?: Producer;
  private stopProducer?: Stop;

  listen(listener: (packet: Packet) => void): Stop {
    this.listeners.add(listener);
    if (this.listeners.size === 1 && this.producer) this.restart();
    return () => {
      this.listeners.delete(listener);
      if (this.listeners.size === 0 && this.producer) this.restart();
    };
  }

  publish(packet: Packet): void {
    if (packet.payload.length > 0) packet.layer.lastPacketAt = performance.now();
    this.layers.add(packet.layer);
    for (const listener of this.listeners) listener(packet);
  }

  /** Forgets the layers so far. Without a producer the source is silent, or fed from outside. */
  setProducer(producer?: Producer): void {
    this.producer = producer;
    this.restart();
  }

  private restart(): void {
    this.stopProducer?.();
    this.layers.clear();
    this.stopProducer = this.listeners.size > 0 ? this.producer?.(this) : undefined;
  }
}

/** Passes on what another source has. */
export function relayOf(original: Source): Producer {
  return (source) => original.listen((packet) => source.publish(packet));
}
