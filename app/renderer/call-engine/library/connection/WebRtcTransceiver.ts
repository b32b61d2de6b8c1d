/*
 * Wraps a transceiver together with its kind and section index, and keeps changes to it in order.
 * The setters for direction and track skip what is already set, and parameter changes wait for one
 * another. Late refusals go to `onError`, except those of `setSendingParameters`, whose promise
 * goes to the caller.
 */
import type { StreamKind } from '../streams/kinds';

export class WebRtcTransceiver {
  /**
   * The track asked for last. `replaceTrack` finishes later, and until then `sender.track` would
   * still show the previous one.
   */
  private sendingTrack: MediaStreamTrack | null = null;
  private parameterChanges: Promise<unknown> = Promise.resolve();

  /** `onError` hears what the engine refuses after the call has returned. */
  constructor(
    private readonly transceiver: RTCRtpTransceiver,
    private readonly mediaType: StreamKind,
    private readonly sdpSectionIndex: number,
    private readonly onError: (error: unknown) => void,
  ) {}

  getMediaType(): StreamKind {
    return this.mediaType;
  }

  getSdpSectionIndex(): number {
    return this.sdpSectionIndex;
  }

  getDirection(): RTCRtpTransceiverDirection {
    return this.transceiver.direction;
  }

  setDirection(direction: RTCRtpTransceiverDirection): void {
    // Compared with the direction that was wished for, not with `currentDirection`, which changes
    // only through negotiation.
    if (direction !== this.getDirection()) this.transceiver.direction = direction;
  }

  getReceivingTrack(): MediaStreamTrack {
    return this.transceiver.receiver.track;
  }

  getSendingTrack(): MediaStreamTrack | null {
    return this.sendingTrack;
  }

  setSendingTrack(track: MediaStreamTrack | null): void {
    if (track === this.sendingTrack) return;
    this.sendingTrack = track;
    this.transceiver.sender.replaceTrack(track).catch(this.onError);
  }

  getSendingParameters(): RTCRtpSendParameters {
    return this.transceiver.sender.getParameters();
  }

  setSendingParameters(parameters: RTCRtpSendParameters): Promise<void> {
    return this.transceiver.sender.setParameters(parameters);
  }

  /** One after another: the engine refuses parameters that were read before the last ones had been written. */
  changeSendingParameters(change: (parameters: RTCRtpSendParameters) => void): void {
    // The `catch` at the end keeps the chain going: after a refused change the next one still
    // runs, as long as `onError` itself doesn't throw.
    this.parameterChanges = this.parameterChanges
      .then(() => {
        const parameters = this.getSendingParameters();
        change(parameters);
        return this.setSendingParameters(parameters);
      })
      .catch(this.onError);
  }

  setCodecPreferences(codecs: RTCRtpCodec[]): void {
    // An engine without this method keeps its own choice of codecs.
    this.transceiver.setCodecPreferences?.(codecs);
  }
}
