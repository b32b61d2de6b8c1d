import type { StatsReport } from '../streams/counters';
import type { StreamKind } from '../streams/kinds';
import type { MediaStream } from '../streams/MediaStream';
import { DistortionRegistry } from './DistortionRegistry';
import type { Peer } from './Peer';
import type { Publication } from './Publication';
import type { Subscription } from './Subscription';
import { sortReports, type UsedSection } from './sortReports';

const TICK_MS = 1000;
/** Samples and frames a second below which a received stream counts as distorted. */
const LOWEST_RATES = { audio: 40_000, video: 1 };

export interface MeteredSession {
  /** Once a second. Takes the selected pair with its two candidates, or nothing while there is no connection. */
  updateStatistics(path: StatsReport[] | null): void;
}

const distortionId = (stream: MediaStream, kind: StreamKind) => `${stream.getLabel()}#${kind}`;

/** Once a second, gives the session and every served stream its statistics, and tells the service of distortions. */
export class ConnectionMeter {
  private readonly distortionRegistry = new DistortionRegistry();
  private statisticsUpdatingIntervalId?: number;

  constructor(
    private readonly session: MeteredSession,
    private readonly publications: Publication[],
    private readonly subscriptions: ReadonlyMap<MediaStream, Subscription>,
    private readonly currentPeer: () => Peer | undefined,
  ) {}

  start(): void {
    if (this.statisticsUpdatingIntervalId !== undefined) return;
    this.reset();
    this.statisticsUpdatingIntervalId = window.setInterval(() => {
      this.updateStatistics().catch((error) => console.warn("VeskoSDK: Statistics can't be read:", error));
    }, TICK_MS);
  }

  /** A new peer connection counts from zero. */
  reset(): void {
    for (const stream of this.streams()) stream.resetStatistics();
  }

  stop(): void {
    clearInterval(this.statisticsUpdatingIntervalId);
  }

  watch(stream: MediaStream, kind: StreamKind): void {
    this.distortionRegistry.register(distortionId(stream, kind));
  }

  unwatch(stream: MediaStream, kind: StreamKind): void {
    this.distortionRegistry.unregister(distortionId(stream, kind));
  }

  async updateStatistics(): Promise<void> {
    const peer = this.currentPeer();
    if (!peer?.dataChannelOpened) {
      for (const stream of this.streams()) stream.updateStatistics(null);
      this.session.updateStatistics(null);
      return;
    }
    const reports = await peer.pc.getStats();
    if (peer.isClosed) return;

    // Every read of the engine's map makes a new object, so each report is read once.
    const byId = new Map<string, StatsReport>();
    reports.forEach((report, id) => void byId.set(id, report));
    const { path, reportsOf } = sortReports(byId, this.usedSections());
    this.session.updateStatistics(path);
    for (const stream of this.streams()) stream.updateStatistics(reportsOf(stream));
    this.registerDistortions();
    this.distortionRegistry.report((text) => peer.send(text));
  }

  private streams(): Set<MediaStream> {
    return new Set([...this.publications.flatMap(({ stream }) => stream ?? []), ...this.subscriptions.keys()]);
  }

  private usedSections(): UsedSection[] {
    return [...this.publications, ...this.subscriptions.values()].flatMap((use) => {
      const { stream } = use;
      return stream ? use.sections().map(([index, { track }]) => ({ index, track, stream })) : [];
    });
  }

  private registerDistortions(): void {
    for (const { stream, consumedKinds } of this.subscriptions.values()) {
      for (const kind of consumedKinds) {
        const isDistorted = stream[`${kind}Statistics`].getRate() < LOWEST_RATES[kind];
        if (isDistorted) this.distortionRegistry.registerDistortion(distortionId(stream, kind));
      }
    }
  }
}
