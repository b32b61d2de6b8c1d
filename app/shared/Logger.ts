const CALLER_LINE = 3;

/** What the host's and the page's loggers share. */
export abstract class Logger {
  abstract debug(message: unknown, detail?: unknown): void;
  abstract info(message: unknown, detail?: unknown): void;
  abstract warn(message: unknown, detail?: unknown): void;
  abstract error(message: unknown, detail?: unknown): void;

  get trace(): string {
    return new Error().stack ?? '';
  }

  /** Where the code that asks stands: the bracketed place of its stack line, or the whole line. */
  get ref(): string {
    const line = this.trace.split('\n')[CALLER_LINE] ?? '';
    return /\(.*?\)/.exec(line)?.[0] ?? line;
  }
}
