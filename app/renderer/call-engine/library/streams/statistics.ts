export interface FlowFigures {
  /** Milliseconds. */
  rtt: number;
  /** Bits per second. */
  bitrate: number;
  /** Milliseconds. */
  delay: number;
  /** Percent. */
  losses: number;
  /** Samples or frames per second. */
  rate: number;
}

const whole = (value = 0) => (Number.isFinite(value) ? Math.trunc(value) : 0);

export function describeRecord(lines: string[]): string {
  return ['{', ...lines.map((line) => `  ${line}`), '}'].join('\n');
}

/** One second of one kind of a stream. Made without figures, it says that nothing was measured. */
abstract class FlowStatistics implements FlowFigures {
  readonly timestamp: number;
  readonly rtt: number;
  readonly bitrate: number;
  readonly delay: number;
  readonly losses: number;
  readonly rate: number;

  constructor(figures?: FlowFigures) {
    this.timestamp = figures ? Date.now() : 0;
    this.rtt = figures?.rtt ?? 0;
    this.bitrate = whole(figures?.bitrate);
    this.delay = whole(figures?.delay);
    this.losses = whole(figures?.losses);
    this.rate = whole(figures?.rate);
  }

  getTimestamp(): number {
    return this.timestamp;
  }

  getRtt(): number {
    return this.rtt;
  }

  getBitrate(): number {
    return this.bitrate;
  }

  getDelay(): number {
    return this.delay;
  }

  getLosses(): number {
    return this.losses;
  }

  getRate(): number {
    return this.rate;
  }

  protected describe(ownLines: string[], rateUnit: string): string {
    return describeRecord([
      `timestamp: ${this.timestamp},`,
      `rtt: ${this.rtt}ms,`,
      `bitrate: ${Math.trunc(this.bitrate / 1024)}kbit/s,`,
      `delay: ${this.delay}ms,`,
      `losses: ${this.losses}%,`,
      ...ownLines,
      `rate: ${this.rate}${rateUnit}`,
    ]);
  }
}

export class AudioStatistics extends FlowStatistics {
  /** Percent of full scale. */
  readonly level: number;

  constructor(figures?: FlowFigures & { level: number }) {
    super(figures);
    this.level = figures?.level ?? 0;
  }

  getLevel(): number {
    return this.level;
  }

  toString(): string {
    return this.describe([`level: ${this.level}%,`], 'sps');
  }
}

export class VideoStatistics extends FlowStatistics {
  readonly width: number;
  readonly height: number;

  constructor(figures?: FlowFigures & { width: number; height: number }) {
    super(figures);
    this.width = figures?.width ?? 0;
    this.height = figures?.height ?? 0;
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  toString(): string {
    return this.describe([`width: ${this.width}px,`, `height: ${this.height}px,`], 'fps');
  }
}
