/** Owns a stream of the engine: what is destroyed here is also switched off. */
export class BaseStream {
  constructor(protected readonly stream: MediaStream) {}

  async render(): Promise<void> {}

  destroy(): void {
    for (const track of this.stream.getTracks()) track.stop();
  }

  getStream(): MediaStream {
    return this.stream;
  }
}
