import { fixLocalSdpBeforeSending } from '../descriptions/fixLocalSdpBeforeSending';
import { fixLocalSdpBeforeSetting } from '../descriptions/fixLocalSdpBeforeSetting';
import { fixRemoteSdp } from '../descriptions/fixRemoteSdp';
import type { SectionPlan } from '../descriptions/sections';
import { type HttpRequest, TIMED_OUT } from '../session/httpRequest';
import type { Peer } from './Peer';

interface Surroundings {
  /** Answers false when this turn has worked enough, and the offer has to wait for the next. */
  prepareOffer(): boolean;
  getPlan(): SectionPlan;
  postOffer(sdp: string, onCreated: (request: HttpRequest) => void): Promise<unknown>;
  onStartedLagging(): void;
  onStoppedLagging(): void;
  onFailure(error: unknown): void;
}

/**
 * The offers and answers of one peer connection. At most one exchange is in flight; all requests of one turn share
 * an exchange, and all that come during an exchange share the next.
 */
export class Negotiator {
  private negotiationTimeoutId?: number;
  private negotiations = 0;
  private httpPost?: HttpRequest;
  private lagging = false;

  constructor(
    private readonly peer: Peer,
    private readonly surroundings: Surroundings,
  ) {}

  request(): void {
    this.negotiationTimeoutId ??= window.setTimeout(() => this.begin());
  }

  stop(): void {
    clearTimeout(this.negotiationTimeoutId);
    this.httpPost?.abort();
  }

  /** Requests that come while the offer is prepared share it. */
  private begin(): void {
    try {
      const isPrepared = this.surroundings.prepareOffer();
      this.negotiationTimeoutId = isPrepared ? undefined : window.setTimeout(() => this.begin());
      if (isPrepared && ++this.negotiations === 1) void this.negotiate();
    } catch (error) {
      this.surroundings.onFailure(error);
    }
  }

  private async negotiate(): Promise<void> {
    try {
      await this.exchange();
    } catch (error) {
      if (!this.peer.isClosed) this.handleFailure(error);
      return;
    }
    if (this.peer.isClosed) return;
    if (--this.negotiations > 0) {
      this.startOver();
    } else if (this.lagging) {
      this.lagging = false;
      this.surroundings.onStoppedLagging();
    }
  }

  private async exchange(): Promise<void> {
    const { pc } = this.peer;
    const { getPlan, postOffer } = this.surroundings;
    const localSdp = () => pc.localDescription?.sdp ?? '';

    const offer = await pc.createOffer();
    await pc.setLocalDescription({ type: 'offer', sdp: fixLocalSdpBeforeSetting(offer.sdp ?? '', getPlan()) });
    await this.peer.iceCandidatesGatheringCompletePromise;
    if (this.peer.isClosed) return;

    const answer = await postOffer(fixLocalSdpBeforeSending(localSdp(), getPlan()), (request) => {
      this.httpPost = request;
    });
    if (this.peer.isClosed) return;
    const sdp = (answer as { sdp?: unknown } | null)?.sdp;
    if (typeof sdp !== 'string') throw new Error('The answer holds no session description');
    await pc.setRemoteDescription({ type: 'answer', sdp: fixRemoteSdp(sdp, localSdp(), getPlan()) });
  }

  /** While the data channel is open, a slow service is no reason to give up media that still flow. */
  private handleFailure(error: unknown): void {
    if (!this.peer.dataChannelOpened || (error as Error).message !== TIMED_OUT) {
      this.surroundings.onFailure(error);
      return;
    }
    this.startOver();
    if (this.lagging) return;
    this.lagging = true;
    this.surroundings.onStartedLagging();
  }

  private startOver(): void {
    this.negotiations = 0;
    this.request();
  }
}
