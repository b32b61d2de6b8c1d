/**
 * Keeps a supplier registered only while there is a consumer, and shares its latest buffer among
 * the consumers. Buffers come in through setBuffer and go out through the wiring's hand, while
 * register and unregister follow the changes of consumers and supplier. When the flow ends, by the
 * loss of the last consumer or of the supplier, onIdle is told after unregister.
 */
interface Wiring<Supplier, Consumer, Buffer> {
  register(supplier: Supplier): void;
  unregister(supplier: Supplier): void;
  hand(consumer: Consumer, buffer: Buffer | null): void;
  onIdle(): void;
}

/** One kind of a stream's media. It is registered at its supplier exactly while somebody consumes it. */
export class Junction<Supplier, Consumer, Buffer> {
  readonly consumers = new Set<Consumer>();
  buffer: Buffer | null = null;

  constructor(
    public supplier: Supplier | null,
    private readonly wiring: Wiring<Supplier, Consumer, Buffer>,
  ) {}

  get isFlowing(): boolean {
    return this.supplier !== null && this.consumers.size > 0;
  }

  setBuffer(buffer: Buffer | null): void {
    if (buffer === this.buffer) return;
    this.buffer = buffer;
    for (const consumer of this.consumers) this.wiring.hand(consumer, buffer);
  }

  addConsumer(consumer: Consumer): void {
    if (this.consumers.has(consumer)) return;
    this.consumers.add(consumer);
    // The consumer that starts the flow is handed nothing here and gets its buffer through
    // setBuffer. Any other is handed the current one, even if that is null.
    if (this.consumers.size === 1 && this.supplier) this.wiring.register(this.supplier);
    else this.wiring.hand(consumer, this.buffer);
  }

  removeConsumer(consumer: Consumer): void {
    if (!this.consumers.delete(consumer)) return;
    this.wiring.hand(consumer, null);
    if (this.consumers.size > 0 || !this.supplier) return;
    this.wiring.unregister(this.supplier);
    this.wiring.onIdle();
  }

  setSupplier(supplier: Supplier | null): void {
    const former = this.supplier;
    if (supplier === former) return;
    if (former && this.consumers.size > 0) {
      // Cleared before unregistering, so isFlowing is already false for whatever that call sets
      // off.
      this.supplier = null;
      this.wiring.unregister(former);
    }
    this.supplier = supplier;
    if (this.consumers.size === 0) return;
    if (supplier) this.wiring.register(supplier);
    else this.wiring.onIdle();
  }

  registerAgain(): void {
    if (this.supplier && this.consumers.size > 0) this.wiring.register(this.supplier);
  }
}
