/** Where a device hands out one kind of media. Each consumer gets a new buffer each time, so that it sees a change. */
export class Outlet<Consumer, Buffer> {
  private readonly consumers = new Set<Consumer>();
  private isEmpty = true;

  constructor(
    private readonly makeBuffer: () => Buffer | null,
    private readonly hand: (consumer: Consumer, buffer: Buffer | null) => void,
  ) {}

  add(consumer: Consumer): void {
    this.consumers.add(consumer);
    this.hand(consumer, this.makeBuffer());
  }

  remove(consumer: Consumer): void {
    if (this.consumers.delete(consumer)) this.hand(consumer, null);
  }

  /** That there is nothing is told once. */
  handOut(): void {
    const wasEmpty = this.isEmpty;
    this.isEmpty = this.makeBuffer() === null;
    if (wasEmpty && this.isEmpty) return;
    for (const consumer of this.consumers) this.hand(consumer, this.makeBuffer());
  }
}
