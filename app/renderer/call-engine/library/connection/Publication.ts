/*
 * Puts the audio and video tracks of one published stream on transceivers and describes those for
 * an offer. `updateSlots` creates the slots at its first call for a peer connection and afterwards
 * only moves tracks and directions. `dropSlots` has to run when that peer connection goes, or the
 * next update would go on using its transceivers.
 */
import type { SendSection } from '../descriptions/sections';
import { configureEncodings } from '../descriptions/videoLayers';
import type { AudioBuffer, VideoBuffer } from '../streams/buffers';
import { STREAM_KINDS, type StreamKind } from '../streams/kinds';
import type { MediaStream } from '../streams/MediaStream';
import type { Transceivers } from './Transceivers';
import type { WebRtcTransceiver } from './WebRtcTransceiver';

/** A published stream and its two send slots. Stream and buffers outlive a peer connection; the slots don't. */
export class Publication {
  stream: MediaStream | null = null;
  audioBuffer: AudioBuffer | null = null;
  videoBuffer: VideoBuffer | null = null;
  readonly transceivers = new Map<StreamKind, WebRtcTransceiver>();
  private configuredBuffer: VideoBuffer | null = null;

  constructor(
    private readonly label: string,
    private readonly useVP9: boolean,
  ) {}

  /** Brings the slots in line with the buffers. It runs at every change of anything, so it touches only what differs. */
  updateSlots(source: Transceivers): void {
    for (const kind of STREAM_KINDS) {
      // A slot is added even without a track. It stays inactive then, and a track that comes later
      // needs no new section.
      const slot = this.transceivers.get(kind) ?? source.addSendSlot(kind, this.useVP9);
      this.transceivers.set(kind, slot);
      const track = this[`${kind}Buffer`]?.getTrack() ?? null;
      if (track === slot.getSendingTrack()) continue;
      slot.setDirection(track ? 'sendonly' : 'inactive');
      slot.setSendingTrack(track);
    }
    // Buffers are compared here, not tracks: a new buffer can ask for other encodings even if its
    // track is the same.
    if (this.videoBuffer !== this.configuredBuffer) this.configureVideoTransceiver();
  }

  dropSlots(): void {
    this.transceivers.clear();
    // Forgetting the buffer makes the slots of the next peer connection get their encodings,
    // though the buffer hasn't changed.
    this.configuredBuffer = null;
  }

  sections(): [number, SendSection][] {
    return [...this.transceivers].map(([kind, slot]) => [
      slot.getSdpSectionIndex(),
      {
        label: this.label,
        track: slot.getSendingTrack(),
        videoBuffer: kind === 'video' ? this.videoBuffer : null,
        hasEncodings: () => slot.getSendingParameters().encodings.length > 0,
        configure: () => this.configureVideoTransceiver(),
      },
    ]);
  }

  private configureVideoTransceiver(): void {
    const { videoBuffer, stream } = this;
    // Noted before the early return, so that a removed buffer isn't taken for a change at every
    // later update.
    this.configuredBuffer = videoBuffer;
    if (!videoBuffer || !stream) return;
    this.transceivers
      .get('video')
      ?.changeSendingParameters(({ encodings }) => configureEncodings(encodings, videoBuffer, stream, this.useVP9));
  }
}
