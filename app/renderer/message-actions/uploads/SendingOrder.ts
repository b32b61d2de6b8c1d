import { LONG_BYTES } from './waitForTurn';

/** One that is stuck, or breaks off again and again, holds up the others no longer than this. */
const PATIENCE_MS = 10_000;

/** A function sends the message of a file that is up. */
type Step = 'underway' | 'stopped' | (() => void);

const beingSent = new Map<string, SendingOrder>();

/** Lets the messages of files that were sent in one go leave in that order, in whichever their uploads end. */
export class SendingOrder {
  /** A file keeps its place when its step changes. */
  private readonly steps = new Map<object, Step>();
  private awaited?: object;
  private patience?: ReturnType<typeof setTimeout>;

  /** Nothing waits for a video or another long file. */
  static of(roomID: string, { size, type }: File): SendingOrder {
    if (size > LONG_BYTES || type.includes('video')) return new SendingOrder();
    const order = beingSent.get(roomID) ?? new SendingOrder();
    beingSent.set(roomID, order);
    // Whatever is sent later is another go.
    queueMicrotask(() => beingSent.delete(roomID));
    return order;
  }

  /** At its start, and with each of its bytes. */
  goOn(file: object): void {
    this.steps.set(file, 'underway');
    if (file === this.awaited) this.waitFor(file);
  }

  stop(file: object): void {
    this.steps.set(file, 'stopped');
    // A pause stops one after the other: those behind must not slip away between.
    queueMicrotask(() => this.advance());
  }

  leave(file: object, send: () => void): void {
    this.steps.set(file, send);
    this.advance();
  }

  private advance(): void {
    for (const [file, step] of this.steps) {
      if (step === 'underway') {
        if (file !== this.awaited) this.waitFor(file);
        return;
      }
      if (step === 'stopped') continue;
      this.steps.set(file, 'stopped');
      step();
    }
    this.waitFor(undefined);
  }

  private waitFor(file: object | undefined): void {
    this.awaited = file;
    clearTimeout(this.patience);
    if (file) this.patience = setTimeout(() => this.giveUp(), PATIENCE_MS);
  }

  /** Those that do move are waited for again at their next bytes. */
  private giveUp(): void {
    for (const [file, step] of this.steps) if (step === 'underway') this.steps.set(file, 'stopped');
    this.advance();
  }
}
