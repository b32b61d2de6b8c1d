import type { ServerState } from '../core';

/** A time of day so many days back, or minutes before now. */
type Moment = { daysAgo: number; time: string } | { minutesAgo: number };

const LINE_GAP_MS = 50_000;

/** The samples' time: the server's clock is put back while they are written, and dates them itself. */
export class PastClock {
  private readonly present: number;
  private readonly offsetMs: number;

  constructor(private readonly state: ServerState) {
    this.present = state.now();
    this.offsetMs = state.clockOffsetMs;
  }

  goTo(moment: Moment): void {
    this.state.clockOffsetMs = this.timeOf(moment) - Date.now();
  }

  tick(byMs = LINE_GAP_MS): void {
    this.state.clockOffsetMs += byMs;
  }

  returnToPresent(): void {
    this.state.clockOffsetMs = this.offsetMs;
  }

  private timeOf(moment: Moment): number {
    if ('minutesAgo' in moment) return this.present - moment.minutesAgo * 60_000;
    const [hours = 0, minutes = 0] = moment.time.split(':').map(Number);
    const day = new Date(this.present);
    day.setDate(day.getDate() - moment.daysAgo);
    return day.setHours(hours, minutes);
  }
}
