interface Abortable {
  abort(): void;
}

/** The requests of one flow. Once they are dropped, no answer to them reaches the flow, not even a failure. */
export class Requests {
  private readonly running = new Set<Abortable>();

  send<Answer>(start: (success: (answer: Answer) => void, failure: (reason: unknown) => void) => Abortable) {
    return new Promise<Answer>((resolve, reject) => {
      let handle: Abortable | undefined;
      const request = { abort: () => handle?.abort() };
      this.running.add(request);
      handle = start(
        (answer) => this.running.delete(request) && resolve(answer),
        (reason) => this.running.delete(request) && reject(reason),
      );
    });
  }

  drop(): void {
    const dropped = [...this.running];
    this.running.clear();
    for (const request of dropped) request.abort();
  }
}
