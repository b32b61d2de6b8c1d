const TICK_MS = 1500;

/** Calls back with the number of each tick, from 1 on. The odd ones are those that show the news. */
export class Blinker {
  private timer?: number;

  start(onTick: (isLit: boolean, tick: number) => void): void {
    this.stop();
    let tick = 0;
    this.timer = window.setInterval(() => {
      tick += 1;
      onTick(tick % 2 === 1, tick);
    }, TICK_MS);
  }

  stop(): void {
    clearInterval(this.timer);
  }
}
