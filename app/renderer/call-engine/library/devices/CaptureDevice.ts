import { orAbort } from '../orAbort';
import { ensureMutedStates } from './elementBinding';
import { holdUntil } from './holdUntil';

/** The engine has this name for some broken devices, too. They get another, so that callers can tell them apart. */
export const isRelease = ({ name }: Error) => name === 'AbortError';

/**
 * A device is idle, acquiring or acquired. Its consumers stay with it from one acquisition to the next. Whatever an
 * acquisition has opened ends with it, in the same turn, and what arrives later than that is stopped on arrival.
 */
export abstract class CaptureDevice {
  acquiringPromise: Promise<void> | null = null;
  /** Aborts at the end of the latest acquisition, be it pending or done. */
  private acquisition = new AbortController();

  protected abstract readonly noun: string;

  /** The track whose presence means "acquired". */
  protected abstract get heldTrack(): MediaStreamTrack | null;

  /** Asks the engine for the device. */
  protected abstract capture(signal: AbortSignal): Promise<MediaStream>;

  /** Keeps the captured tracks and hands them out. */
  protected abstract adopt(captured: MediaStream): void;

  /** Forgets what `adopt` kept, and hands the consumers null. */
  protected abstract dropTracks(): void;

  protected abstract tellOfForcedRelease(): void;

  /** Callers share one acquisition until the device is released or the acquisition fails. */
  acquire(): Promise<void> {
    if (this.acquiringPromise) return this.acquiringPromise;
    this.acquisition = new AbortController();
    const { signal } = this.acquisition;
    this.acquiringPromise = orAbort(this.captureAndAdopt(signal), signal).catch((error) => {
      signal.throwIfAborted();
      this.letGo();
      throw isRelease(error) ? new DOMException(error.message, 'NotReadableError') : error;
    });
    return this.acquiringPromise;
  }

  release(): void {
    if (this.acquiringPromise && !this.heldTrack) {
      throw new Error(`Can't release ${this.noun} in the middle of acquisition`);
    }
    this.letGo();
  }

  /** Releases an acquired device as if it had been unplugged. */
  destroy(): void {
    if (!this.heldTrack) return;
    this.letGo();
    this.tellOfForcedRelease();
  }

  /** Releases the device at any moment, and gives back what it keeps from one acquisition to the next. */
  close(): void {
    this.letGo();
  }

  /**
   * At any moment. A pending acquisition fails with an "AbortError". The device goes off before its consumers let go: the
   * engine would pause it between the two, and a page that opens the same camera at that moment gets no picture.
   */
  protected letGo(): void {
    this.endAcquisition();
    this.dropTracks();
  }

  protected endAcquisition(): void {
    this.acquiringPromise = null;
    this.acquisition.abort();
  }

  /** Makes the end of the track, by unplugging or by the user's hand, a forced release. */
  protected watch(track: MediaStreamTrack | undefined): MediaStreamTrack {
    if (!track) throw new Error(`The ${this.noun} gave no track`);
    track.onended = () => this.destroy();
    return track;
  }

  private async captureAndAdopt(signal: AbortSignal): Promise<void> {
    const captured = holdUntil(signal, await this.capture(signal));
    ensureMutedStates();
    this.adopt(captured);
  }
}
