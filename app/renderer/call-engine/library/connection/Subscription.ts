/*
 * Keeps the kinds wanted of a remote stream apart from the transceivers that receive them.
 * `updateTransceivers` brings the second in line with the first, as far as the source grants any,
 * and hands the received tracks to the stream as buffers.
 */
import type { ReceiveSection } from '../descriptions/sections';
import { AudioBuffer, VideoBuffer } from '../streams/buffers';
import { STREAM_KINDS, type StreamKind } from '../streams/kinds';
import type { MediaStream } from '../streams/MediaStream';
import type { Transceivers } from './Transceivers';
import type { WebRtcTransceiver } from './WebRtcTransceiver';

/** A remote stream that somebody consumes. The wish outlives a peer connection; the transceivers don't. */
export class Subscription {
  readonly consumedKinds = new Set<StreamKind>();
  readonly transceivers = new Map<StreamKind, WebRtcTransceiver>();

  constructor(readonly stream: MediaStream) {}

  /**
   * True as well when nothing is consumed. A transceiver that is held but no longer wanted doesn't
   * count against it.
   */
  get isServed(): boolean {
    return [...this.consumedKinds].every((kind) => this.transceivers.has(kind));
  }

  updateTransceivers(source: Transceivers): void {
    for (const kind of STREAM_KINDS) {
      const held = this.transceivers.get(kind);
      if (this.consumedKinds.has(kind) && !held) {
        const acquired = source.acquireTransceiver(kind);
        // The source has used up its share for this turn. The kind stays unserved, and a later
        // call asks again.
        if (!acquired) continue;
        this.transceivers.set(kind, acquired);
        this.hand(kind, acquired.getReceivingTrack());
      } else if (!this.consumedKinds.has(kind) && held) {
        // A released transceiver may go to another stream next, so it must not stay in this map.
        this.transceivers.delete(kind);
        source.releaseTransceiver(held);
      }
    }
  }

  dropTransceivers(): void {
    this.transceivers.clear();
    for (const kind of this.consumedKinds) this.hand(kind, null);
  }

  /**
   * The stream loses its buffer at once, but the transceiver is given back only by the next
   * `updateTransceivers`.
   */
  stopConsuming(kind: StreamKind): void {
    this.consumedKinds.delete(kind);
    this.hand(kind, null);
  }

  sections(): [number, ReceiveSection][] {
    return [...this.transceivers.values()].map((transceiver) => [
      transceiver.getSdpSectionIndex(),
      { track: transceiver.getReceivingTrack(), stream: this.stream },
    ]);
  }

  private hand(kind: StreamKind, track: MediaStreamTrack | null): void {
    if (kind === 'audio') this.stream.onAudioBuffer(track && new AudioBuffer(track, true));
    else this.stream.onVideoBuffer(track && new VideoBuffer(track, true));
  }
}
