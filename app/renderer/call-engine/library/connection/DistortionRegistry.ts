/** A new subscription takes a moment until media flow. */
const GRACE_MS = 3000;
/**
 * Has to match the interval at which ConnectionMeter reports, since each report stands for one bad
 * second.
 */
const TICK_MS = 1000;
/**
 * Longer than one tick and shorter than two: bad seconds in a row join, while one good second
 * between them ends the spell.
 */
const QUIET_MS = 1500;

class Distortion {
  /**
   * A bad second is noticed at its end. Noticed at 10000, the spell starts at 9000 and lasts 1000;
   * noticed again at 11000, it lasts 2000.
   */
  private readonly startTime = Date.now() - TICK_MS;
  private durationMs = TICK_MS;

  constructor(private readonly id: string) {}

  get hasEnded(): boolean {
    return Date.now() - (this.startTime + this.durationMs) > QUIET_MS;
  }

  extend(): void {
    this.durationMs = Date.now() - this.startTime;
  }

  toString(): string {
    return `1:${this.id}:${this.startTime}:${Math.round(this.durationMs / 1000)}`;
  }
}

/** Joins the bad seconds of each received stream into spells, of which the service is told when they are over. */
export class DistortionRegistry {
  private readonly registeredAt = new Map<string, number>();
  private readonly open = new Map<string, Distortion>();
  private readonly texts: string[] = [];

  register(id: string): void {
    this.registeredAt.set(id, Date.now());
  }

  unregister(id: string): void {
    this.registeredAt.delete(id);
  }

  registerDistortion(id: string): void {
    // An id that is not registered counts as registered at Infinity, so the difference is negative
    // and nothing is recorded.
    if (Date.now() - (this.registeredAt.get(id) ?? Infinity) <= GRACE_MS) return;
    const distortion = this.open.get(id);
    if (distortion && !distortion.hasEnded) {
      distortion.extend();
      return;
    }
    // The old spell is over but not yet reported; its text is kept before the new one takes its
    // place in the map.
    if (distortion) this.texts.push(String(distortion));
    this.open.set(id, new Distortion(id));
  }

  report(send: (text: string) => void): void {
    for (const [id, distortion] of this.open) {
      if (!distortion.hasEnded) continue;
      this.texts.push(String(distortion));
      this.open.delete(id);
    }
    // Emptying the list while reading it keeps a text from being sent twice.
    for (const text of this.texts.splice(0)) send(text);
  }
}
