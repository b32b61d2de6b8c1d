import { throttle } from 'underscore';
import { pageReload } from '../../core/connectivity';
import type { OutgoingMessage, SendOptions } from '../outgoing/OutgoingMessage';

/** Each write has the host encipher the whole store while the page stands still. */
const WRITE_PAUSE_MS = 500;
/** So many unsent messages are no burst yet, and are written one by one. */
const HANDFUL = 5;

interface Arrival {
  message: OutgoingMessage;
  options?: SendOptions;
}

/** Answers nothing when the transfer was paused or ended meanwhile. */
export type Completion = () => Arrival | undefined;

/** Lets the messages of files that arrive about now, and the echoes of earlier ones, share one write of the store. */
export class Burst {
  private readonly arrived = new Map<string, Completion>();
  private readonly holdReload = pageReload.createHold(() => this.write());
  private readonly writeInTurn = throttle(() => this.write(), WRITE_PAUSE_MS);

  constructor(private readonly store: (arrivals: Arrival[]) => void) {}

  add(localID: string, complete: Completion, unsentCount: number): void {
    this.arrived.set(localID, complete);
    this.writeSoon(unsentCount);
  }

  writeSoon(unsentCount: number): void {
    if (unsentCount <= HANDFUL) {
      this.write();
    } else {
      this.holdReload(true);
      this.writeInTurn();
    }
  }

  end(): void {
    this.arrived.clear();
    this.writeInTurn.cancel();
    this.holdReload(false);
  }

  private write(): void {
    const completions = [...this.arrived.values()];
    this.arrived.clear();
    this.store(completions.flatMap((complete) => complete() ?? []));
    this.holdReload(false);
  }
}
