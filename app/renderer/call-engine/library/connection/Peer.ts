/*
 * Wraps an RTCPeerConnection and its one data channel, and turns the engine's events into four
 * callbacks for the owner. The constructor sets up the connection, starts waiting for candidates
 * and opens the channel; offers and answers are exchanged elsewhere, through `pc`. Two timers
 * watch over the start, one until the first candidate and one from the first answer until the
 * channel opens. A failure is only reported, and the connection stays as it is until the owner
 * calls close(). One abort signal removes the listeners and also serves as the closed flag.
 */
import { ClosedError } from '../ClosedError';
import type { SessionOptions } from '../SessionOptions';
import { UnopenedError } from '../UnopenedError';
import { Transceivers } from './Transceivers';

const FIRST_CANDIDATE_LIMIT_MS = 10_000;
/** After the first answer. The engine itself gives up a way that leads nowhere only after a quarter of a minute. */
const OPENING_LIMIT_MS = 8000;

interface PeerEvents {
  onNegotiationNeeded(): void;
  onOpen(): void;
  onMessage(text: string): void;
  onFailure(error: unknown): void;
}

/** One peer connection with its data channel. Once closed it reports nothing, whatever the engine still says. */
export class Peer {
  readonly pc: RTCPeerConnection;
  readonly transceivers: Transceivers;
  /** Offers go out complete, so the first waits for this. */
  readonly iceCandidatesGatheringCompletePromise: Promise<void>;
  /**
   * True from the channel's opening until close(). Negotiator and ConnectionMeter read it to tell
   * a working connection from one that is still starting.
   */
  dataChannelOpened = false;
  private readonly dataChannel: RTCDataChannel;
  private readonly life = new AbortController();
  private firstCandidateTimer?: number;
  private openingTimer?: number;

  constructor(
    options: SessionOptions,
    private readonly events: PeerEvents,
  ) {
    const servers = iceServersOf(options);
    this.pc = new RTCPeerConnection({ iceServers: [...servers.values()] });
    this.transceivers = new Transceivers(this.pc, (error) => {
      if (!this.isClosed) console.warn("VeskoSDK: The sender can't be changed:", error);
    });
    this.iceCandidatesGatheringCompletePromise = this.gather(new Set(servers.keys()));
    this.dataChannel = this.pc.createDataChannel('', createDataChannelInit());

    const { signal } = this.life;
    const onStateChange = () => this.pc.connectionState === 'failed' && this.fail('Connection failed');
    // A new connection is stable already, but the event comes only on a change, so the first
    // return to stable is the first answer. The timer's id stays set after it is cleared, so `??=`
    // starts no second limit in later exchanges.
    const onSignal = () => {
      if (this.pc.signalingState === 'stable') this.openingTimer ??= this.failAfter(OPENING_LIMIT_MS);
    };
    const onOpen = () => {
      clearTimeout(this.openingTimer);
      // Set before the callback, so that the owner already finds the connection open there.
      this.dataChannelOpened = true;
      events.onOpen();
    };
    // Reached only when the channel closes without us: close() removes this listener before it
    // touches the channel.
    const onClose = () => events.onFailure(new ClosedError('Data channel closed without closing code'));
    this.pc.addEventListener('connectionstatechange', onStateChange, { signal });
    this.pc.addEventListener('signalingstatechange', onSignal, { signal });
    this.pc.addEventListener('negotiationneeded', () => events.onNegotiationNeeded(), { signal });
    this.dataChannel.addEventListener('open', onOpen, { signal });
    this.dataChannel.addEventListener('message', ({ data }) => events.onMessage(String(data)), { signal });
    this.dataChannel.addEventListener('close', onClose, { signal });
  }

  get isClosed(): boolean {
    return this.life.signal.aborted;
  }

  /**
   * Text is dropped silently unless the channel is open; nothing is queued for later.
   */
  send(text: string): void {
    if (this.dataChannel.readyState === 'open') this.dataChannel.send(text);
  }

  /** Closing the channel first tells the service that we leave, rather than that we were cut off. */
  close(isFinal: boolean): void {
    // Comes first, so that closing the channel and the connection below raises no failure.
    this.life.abort();
    clearTimeout(this.firstCandidateTimer);
    clearTimeout(this.openingTimer);
    this.dataChannelOpened = false;
    if (isFinal) this.dataChannel.close();
    this.pc.close();
  }

  /**
   * Resolves when each configured server has yielded its type of candidate, or when gathering is
   * complete. With STUN alone the set is {srflx}: a host candidate leaves it as it is, the first
   * srflx empties it and the offer can go. Without servers the set is empty from the start, and
   * the first candidate is enough. If the peer is closed before that, the promise stays pending.
   */
  private gather(awaitedTypes: Set<string>): Promise<void> {
    // A machine without any network never reports that gathering is complete.
    this.firstCandidateTimer = this.failAfter(FIRST_CANDIDATE_LIMIT_MS);
    const { signal } = this.life;
    return new Promise((resolve) => {
      const onCandidate = ({ candidate }: RTCPeerConnectionIceEvent) => {
        if (candidate) clearTimeout(this.firstCandidateTimer);
        // The end of gathering may come as a null candidate; the empty string then matches no
        // awaited type.
        awaitedTypes.delete(candidate?.type ?? '');
        if (awaitedTypes.size === 0) resolve();
      };
      // Covers a server that yields nothing, whose type would otherwise be awaited for good.
      const onStateChange = () => this.pc.iceGatheringState === 'complete' && resolve();
      this.pc.addEventListener('icecandidate', onCandidate, { signal });
      this.pc.addEventListener('icegatheringstatechange', onStateChange, { signal });
    });
  }

  private failAfter(limitMs: number): number {
    return window.setTimeout(() => this.fail('Connection failed'), limitMs);
  }

  private fail(reason: string): void {
    // The timer's id shows that an answer has been accepted, even after the timer was cleared.
    // Agreed but never opened gives UnopenedError; a failure before the answer or after the
    // opening gives a plain Error.
    const isAgreed = this.openingTimer !== undefined;
    this.events.onFailure(isAgreed && !this.dataChannelOpened ? new UnopenedError(reason) : new Error(reason));
  }
}

function createDataChannelInit(): RTCDataChannelInit {
  // With `negotiated` the engine does not announce the channel to the other side, which has to
  // create it under the same id.
  return { ordered: true, negotiated: true, id: 1 };
}

/** The servers, by the type of candidate that each is expected to yield. */
function iceServersOf(options: SessionOptions): Map<RTCIceCandidateType, RTCIceServer> {
  const servers = new Map<RTCIceCandidateType, RTCIceServer>();
  const stunUrl = options.getStunServerURL();
  const turnUrl = options.getTurnServerURL();
  if (stunUrl) servers.set('srflx', { urls: stunUrl });
  if (turnUrl) {
    // Null becomes undefined, because the engine would turn null into the text "null".
    const username = options.getTurnServerUsername() ?? undefined;
    servers.set('relay', { urls: turnUrl, username, credential: options.getTurnServerPassword() ?? undefined });
  }
  return servers;
}
