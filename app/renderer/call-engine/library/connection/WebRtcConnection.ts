/*
 * Ties published and consumed streams to a peer connection that may come and go. Changes of
 * buffers and consumers lead to `open`, which connects if there is no line, matches slots and
 * transceivers with what is wanted and requests an offer; the negotiator then calls back for the
 * plan and posts the SDP through the session. A failure drops what is bound to the peer connection
 * and keeps the rest for the next `open`. `close` is final: from then on `open` does nothing and
 * the stream setters throw.
 */
import { chromiumVersion } from '../browserFacts';
import type { SectionPlan } from '../descriptions/sections';
import type { SessionOptions } from '../SessionOptions';
import type { HttpRequest } from '../session/httpRequest';
import type { AudioBuffer, VideoBuffer } from '../streams/buffers';
import type { StreamKind } from '../streams/kinds';
import type { AudioConsumer, AudioSupplier, MediaStream, VideoConsumer, VideoSupplier } from '../streams/MediaStream';
import { globalOptions } from '../VeskoSDKOptions';
import { ConnectionMeter, type MeteredSession } from './ConnectionMeter';
import { Negotiator } from './Negotiator';
import { Peer } from './Peer';
import { Publication } from './Publication';
import { Subscription } from './Subscription';

const FIRST_CHROMIUM_WITH_SPATIAL_LAYERS = 111;
const CLOSE_CODES = ['4000', '4001'];

interface ConnectionSession extends MeteredSession {
  getOptions(): SessionOptions;
  newHttpPost(path: string, body: object, onCreated?: (request: HttpRequest) => void): Promise<unknown>;
}

/**
 * A session's media line to the service: the consumer of the two published streams and the supplier of every remote
 * one. What is published and consumed outlives a failure, so that the next `open` restores all of it.
 */
export class WebRtcConnection implements AudioConsumer, VideoConsumer, AudioSupplier, VideoSupplier {
  onOpened = (): void => {};
  onMessageReceived = (_text: string): void => {};
  onStartedLagging = (): void => {};
  onStoppedLagging = (): void => {};
  /** The connection has torn itself down by then. */
  onFailed = (_error: unknown): void => {};
  /**
   * Gets 4000 or 4001 as a number when a message consists of exactly that text. The connection
   * doesn't tear itself down for it.
   */
  onClosed = (_code: number): void => {};

  private readonly useVP9: boolean;
  private readonly primaryPublication: Publication;
  private readonly secondaryPublication: Publication;
  private readonly publications: Publication[];
  private readonly subscriptions = new Map<MediaStream, Subscription>();
  private readonly meter: ConnectionMeter;
  private line: { peer: Peer; negotiator: Negotiator } | null = null;
  private destroyed = false;

  constructor(readonly session: ConnectionSession) {
    // The session's own option wins even when it is false; the global one counts only if the first
    // is null or undefined. With neither set, VP9 stays off.
    const wantsVP9 = session.getOptions().isUseVp9ForSendingVideo() ?? globalOptions.current?.isUseVp9ForSendingVideo();
    this.useVP9 = chromiumVersion() >= FIRST_CHROMIUM_WITH_SPATIAL_LAYERS && wantsVP9 === true;
    this.primaryPublication = new Publication('me#primary', this.useVP9);
    this.secondaryPublication = new Publication('me#secondary', this.useVP9);
    this.publications = [this.primaryPublication, this.secondaryPublication];
    // The meter shares the live collections, but asks for the peer through a function, because
    // each reconnect brings another one.
    this.meter = new ConnectionMeter(session, this.publications, this.subscriptions, () => this.line?.peer);
  }

  /** Open or opening. After a failure it may be so before the next `open`: each change of the media opens it too. */
  get isUnderWay(): boolean {
    return this.line !== null;
  }

  /** Brings the connection in line with what is published and consumed, and asks for an offer. */
  open(): void {
    if (this.destroyed) return;
    try {
      // A line that exists is kept, so a repeated call only updates it and requests another offer.
      this.line ??= this.connect();
      const { peer, negotiator } = this.line;
      this.meter.start();
      // Until the data channel is open no transceiver is added; `onOpen` calls `open` again to
      // catch up. Publications go first, so on a new peer connection their slots get the first
      // section indexes after the data channel.
      if (peer.dataChannelOpened) {
        for (const publication of this.publications) publication.updateSlots(peer.transceivers);
        this.updateSubscriptions(peer);
      }
      negotiator.request();
    } catch (error) {
      this.fail(error);
    }
  }

  /** Tears the peer connection down; `open` makes a new one. */
  abort(): void {
    const { line } = this;
    // Emptied before the teardown calls, so that code which they trigger already sees `isUnderWay`
    // as false.
    this.line = null;
    line?.peer.close(this.destroyed);
    line?.negotiator.stop();
    for (const publication of this.publications) publication.dropSlots();
    for (const subscription of this.subscriptions.values()) subscription.dropTransceivers();
    this.meter.reset();
  }

  close(): void {
    // Set before `abort`, so that nothing set off by the teardown can open a new line.
    this.destroyed = true;
    this.abort();
    this.meter.stop();
    for (const publication of this.publications) {
      // Emptied by hand, because `takeBuffer` ignores what the streams hand over once `destroyed`
      // is set. For the same reason `publish` is called directly: the public setters would throw
      // by now.
      publication.audioBuffer = null;
      publication.videoBuffer = null;
      this.publish(publication, null);
    }
    this.subscriptions.clear();
  }

  getPrimaryMediaStream(): MediaStream | null {
    return this.primaryPublication.stream;
  }

  setPrimaryMediaStream(stream: MediaStream | null): void {
    this.checkNotDestroyed();
    this.publish(this.primaryPublication, stream);
  }

  isSendingPrimaryAudio(): boolean {
    return this.primaryPublication.audioBuffer !== null;
  }

  isSendingPrimaryVideo(): boolean {
    return this.primaryPublication.videoBuffer !== null;
  }

  getSecondaryMediaStream(): MediaStream | null {
    return this.secondaryPublication.stream;
  }

  setSecondaryMediaStream(stream: MediaStream | null): void {
    this.checkNotDestroyed();
    this.publish(this.secondaryPublication, stream);
  }

  isSendingSecondaryAudio(): boolean {
    return this.secondaryPublication.audioBuffer !== null;
  }

  isSendingSecondaryVideo(): boolean {
    return this.secondaryPublication.videoBuffer !== null;
  }

  onAudioBuffer(buffer: AudioBuffer | null, stream: MediaStream): void {
    this.takeBuffer('audioBuffer', buffer, stream);
  }

  onVideoBuffer(buffer: VideoBuffer | null, stream: MediaStream): void {
    this.takeBuffer('videoBuffer', buffer, stream);
  }

  addAudioConsumer(stream: MediaStream): void {
    this.subscribe(stream, 'audio');
  }

  removeAudioConsumer(stream: MediaStream): void {
    this.unsubscribe(stream, 'audio');
  }

  addVideoConsumer(stream: MediaStream): void {
    this.subscribe(stream, 'video');
  }

  removeVideoConsumer(stream: MediaStream): void {
    this.unsubscribe(stream, 'video');
  }

  updateStatistics(): Promise<void> {
    return this.meter.updateStatistics();
  }

  private connect() {
    const onFailure = (error: unknown) => this.fail(error);
    const peer: Peer = new Peer(this.session.getOptions(), {
      // `negotiator` is declared further down, so `Peer` must not call this from within its
      // constructor: the access would throw.
      onNegotiationNeeded: () => negotiator.request(),
      onOpen: () => {
        // Adds the slots and transceivers that earlier calls had to leave out. If that fails, the
        // line is torn down and `onFailed` has been called, so `onOpened` must not follow.
        this.open();
        if (!peer.isClosed) this.onOpened();
      },
      onMessage: (text) => (CLOSE_CODES.includes(text) ? this.onClosed(Number(text)) : this.onMessageReceived(text)),
      onFailure,
    });
    const negotiator = new Negotiator(peer, {
      // The result tells whether each consumed kind has its transceiver. With ten videos newly
      // wanted, none released and the share of the current turn spent, three calls add 4, 4 and 2
      // and return false, false and true.
      prepareOffer: () => {
        if (!peer.dataChannelOpened) return true;
        peer.transceivers.startTurn();
        this.updateSubscriptions(peer);
        return [...this.subscriptions.values()].every(({ isServed }) => isServed);
      },
      getPlan: () => this.getPlan(),
      postOffer: (sdp, onCreated) => this.session.newHttpPost('/', { sdp }, onCreated),
      onStartedLagging: () => this.onStartedLagging(),
      onStoppedLagging: () => this.onStoppedLagging(),
      onFailure,
    });
    return { peer, negotiator };
  }

  private updateSubscriptions({ transceivers }: Peer): void {
    for (const subscription of this.subscriptions.values()) subscription.updateTransceivers(transceivers);
  }

  /**
   * Both maps have the section index as their key. A publication's slots are listed even without a
   * track, while released transceivers appear in neither map.
   */
  private getPlan(): SectionPlan {
    return {
      useVP9: this.useVP9,
      sent: new Map(this.publications.flatMap((publication) => publication.sections())),
      received: new Map([...this.subscriptions.values()].flatMap((subscription) => subscription.sections())),
    };
  }

  private fail(error: unknown): void {
    // This comes first, so that a handler which calls `open` gets a new line and not the broken
    // one.
    this.abort();
    this.onFailed(error);
  }

  private checkNotDestroyed(): void {
    if (this.destroyed) throw new Error('WebRTC connection has been already destroyed');
  }

  /**
   * `takeBuffer` finds the publication by its stream, so the field changes exactly between leaving
   * the old stream and joining the new one: buffers that either hands over during these calls
   * still find their place.
   */
  private publish(publication: Publication, stream: MediaStream | null): void {
    if (stream === publication.stream) return;
    publication.stream?.removeAudioConsumer(this);
    publication.stream?.removeVideoConsumer(this);
    publication.stream = stream;
    stream?.addAudioConsumer(this);
    stream?.addVideoConsumer(this);
  }

  private takeBuffer<Field extends `${StreamKind}Buffer`>(
    field: Field,
    buffer: Publication[Field],
    stream: MediaStream,
  ) {
    if (this.destroyed) return;
    // One stream may be published in both places, so the search goes on after a match. A buffer
    // that is already there causes no new offer.
    for (const publication of this.publications) {
      if (publication.stream !== stream || publication[field] === buffer) continue;
      publication[field] = buffer;
      this.open();
    }
  }

  /** A stream subscribes again when its limits change; the new offer carries them. */
  private subscribe(stream: MediaStream, kind: StreamKind): void {
    if (this.destroyed) return;
    const subscription = this.subscriptions.get(stream) ?? new Subscription(stream);
    this.subscriptions.set(stream, subscription);
    subscription.consumedKinds.add(kind);
    this.meter.watch(stream, kind);
    this.open();
  }

  private unsubscribe(stream: MediaStream, kind: StreamKind): void {
    const subscription = this.subscriptions.get(stream);
    if (!subscription) return;
    this.meter.unwatch(stream, kind);
    subscription.stopConsuming(kind);
    // The subscription has to be in the map still, since this update gives its transceiver back.
    // Deleted first, it would keep the transceiver from being used again.
    this.open();
    if (subscription.consumedKinds.size === 0) this.subscriptions.delete(stream);
  }
}
