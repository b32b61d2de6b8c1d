import { randomInt } from 'node:crypto';
import { chooseLayer, type Limits } from './chooseLayer';
import { CLOCK_RATE, type Layer, type MediaKind, type Numbered, type Packet, type Source } from './Source';
import { readVp8Header, type Vp8Header } from './vp8';

/** A wrapping number that goes on counting when the run that it follows is exchanged for another. */
class Renumbering {
  private offset = 0;
  private highest = 0;
  private step?: number;

  constructor(private readonly range: number) {}

  /** The next number that comes in goes out `step` after the highest so far. */
  rebase(step: number): void {
    this.step = step;
  }

  skipOne(): void {
    this.offset -= 1;
  }

  map(number: number): number {
    if (this.step !== undefined) this.offset = this.highest + this.step - number;
    this.step = undefined;
    const mapped = this.wrap(number + this.offset);
    if (this.wrap(mapped - this.highest) < this.range / 2) this.highest = mapped;
    return mapped;
  }

  private wrap(number: number): number {
    return ((number % this.range) + this.range) % this.range;
  }
}

/** One source on its way to one viewer, who gets one unbroken run of packets whichever layer they come from. */
export class Output {
  /** New for every output: under a number that it has seen before, the engine decodes pictures and shows none. */
  readonly ssrc = randomInt(1, 2 ** 32);
  readonly stop: () => void;
  private layer?: Layer;
  private lastSentAt = performance.now();
  private readonly sequenceNumbers = new Renumbering(2 ** 16);
  private readonly timestamps = new Renumbering(2 ** 32);
  private readonly pictureIds = new Renumbering(2 ** 15);
  private readonly baseIndexes = new Renumbering(2 ** 8);

  constructor(
    readonly source: Source,
    private readonly kind: MediaKind,
    private limits: Limits,
    private readonly send: (packet: Numbered, ssrc: number) => void,
  ) {
    this.stop = source.listen((packet) => this.take(packet));
    this.setLimits(limits);
  }

  setLimits(limits: Limits): void {
    this.limits = limits;
    const wanted = chooseLayer(this.source.layers, limits);
    if (wanted !== this.layer) wanted?.requestKeyFrame();
  }

  requestKeyFrame(): void {
    chooseLayer(this.source.layers, this.limits)?.requestKeyFrame();
  }

  private take(packet: Packet): void {
    if (packet.payload.length === 0) {
      // Padding. Its number must not look like a loss.
      if (packet.layer === this.layer) this.sequenceNumbers.skipOne();
    } else if (this.kind === 'audio') {
      this.switchTo(packet.layer);
      this.forward(packet, packet.payload);
    } else {
      const header = readVp8Header(packet.payload);
      if (header.startsFrame) this.steer(packet.layer, header);
      if (packet.layer === this.layer) this.forward(packet, this.renumberPicture(packet.payload, header));
    }
  }

  /** A viewer can begin, and change layers, only at a key frame. */
  private steer(layer: Layer, { keyFrameArea }: Vp8Header): void {
    layer.area = keyFrameArea ?? layer.area;
    const wanted = chooseLayer(this.source.layers, this.limits);
    if (wanted === this.layer) return;
    if (wanted === layer && keyFrameArea !== undefined) this.switchTo(layer);
    else wanted?.requestKeyFrame();
  }

  private switchTo(layer: Layer): void {
    if (layer === this.layer) return;
    this.layer = layer;
    this.timestamps.rebase(Math.ceil(Math.max(performance.now() - this.lastSentAt, 1)) * CLOCK_RATE[this.kind]);
    for (const numbers of [this.sequenceNumbers, this.pictureIds, this.baseIndexes]) numbers.rebase(1);
  }

  private renumberPicture(original: Buffer, { pictureIdAt, baseIndexAt }: Vp8Header): Buffer {
    const payload = Buffer.from(original);
    if (pictureIdAt) {
      payload.writeUInt16BE(0x8000 | this.pictureIds.map(payload.readUInt16BE(pictureIdAt) & 0x7fff), pictureIdAt);
    }
    if (baseIndexAt) payload.writeUInt8(this.baseIndexes.map(payload.readUInt8(baseIndexAt)), baseIndexAt);
    return payload;
  }

  private forward({ sequenceNumber, timestamp, marker }: Packet, payload: Buffer): void {
    this.lastSentAt = performance.now();
    const numbers = {
      sequenceNumber: this.sequenceNumbers.map(sequenceNumber),
      timestamp: this.timestamps.map(timestamp),
    };
    this.send({ ...numbers, marker, payload }, this.ssrc);
  }
}
