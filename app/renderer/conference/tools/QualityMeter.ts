/*
 * Grades the connection once a second and calls back only when the grade changes. Connecting and
 * offline states decide the grade by themselves; otherwise it comes from the statistics of the
 * audio and video being sent. The stored grade serves both as the value to compare with and as the
 * answer while the samples are still empty.
 */
import type { AudioStatistics, Conference, ConferenceStateModel, VideoStatistics } from '../../call-engine';
import { offlineManager } from '../../connection/offline';
import { NETWORK_QUALITY } from '../../core/consts';
import { checkBitrate, checkDelay, checkLosses, checkRate, checkRtt } from '../../core/helpers';
import { log } from '../../core/logging';

const TICK_MS = 1000;

type Sample = AudioStatistics | VideoStatistics;

/** All zero before the first measurement. */
const isMeasured = ({ bitrate, rate, rtt, delay, losses }: Sample) =>
  [bitrate, rate, rtt, delay, losses].some((value) => value !== 0);

/**
 * A lower grade is worse, so the weakest check decides: four results of 3 and one of 1 give 1.
 * Only video samples have a height; for audio the bitrate is checked without one.
 */
function gradeOf(sample: Sample): number {
  const { bitrate, rate, rtt, delay, losses } = sample;
  const height = 'height' in sample ? sample.height : undefined;
  return Math.min(
    checkBitrate(bitrate, height),
    checkRate(rate),
    checkRtt(rtt),
    checkDelay(delay),
    checkLosses(losses),
  );
}

/** Grades the user's own connection by the worst value of all that is sent. */
export class QualityMeter {
  networkQuality: number = NETWORK_QUALITY.GOOD;
  private timer?: number;

  constructor(
    private readonly conference: Conference,
    private readonly state: ConferenceStateModel,
    private readonly onChange: () => void,
  ) {}

  start(): void {
    // Makes a repeated start() safe, as a second timer would otherwise run on with its id lost.
    this.stop();
    this.timer = window.setInterval(() => this.analyzeNetworkQuality(), TICK_MS);
    // The bar may be new, and the call old.
    this.analyzeNetworkQuality();
  }

  stop(): void {
    clearInterval(this.timer);
  }

  analyzeNetworkQuality(): void {
    try {
      const quality = this.grade();
      if (quality === this.networkQuality) return;
      // Stored before the callback, so onChange already reads the new grade.
      this.networkQuality = quality;
      this.onChange();
    } catch (error) {
      // A failed measurement keeps the last grade and leaves the timer running, so the next tick
      // tries again.
      const reason = error instanceof Error ? error.message : error;
      log.warn(`Failed to get statistics on the Participant from VeskoSDK:\n${reason}`);
    }
  }

  private grade(): number {
    // The order matters: while connecting, neither the offline status nor old statistics are
    // looked at.
    if (this.state.get('isConnecting')) return NETWORK_QUALITY.NO_CONNECTION;
    return offlineManager.showStatus ? NETWORK_QUALITY.BAD : this.measure();
  }

  /** While nothing has been measured, the last grade holds. Whoever sends nothing has nothing to complain of. */
  private measure(): number {
    const me = this.conference.getMe();
    const stream = me.getMediaStream();
    const samples: Sample[] = [];
    if (stream && me.isStreamingAudio()) samples.push(stream.getAudioStatistics());
    if (stream && me.isStreamingVideo()) samples.push(stream.getVideoStatistics());
    if (samples.length === 0) return NETWORK_QUALITY.GOOD;
    const grades = samples.filter(isMeasured).map(gradeOf);
    return grades.length > 0 ? Math.min(...grades) : this.networkQuality;
  }
}
