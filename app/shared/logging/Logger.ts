/** Above the caller lie the heading of the stack, `trace`, `ref` and the logging method that asks. */
const CALLER_LINE = 4;

export function refFromMappedStackLine(line: string): string {
  return /\([^)]*\)/.exec(line)?.[0] ?? line;
}

export abstract class Logger {
  abstract debug(message: unknown, detail?: unknown): void;
  abstract info(message: unknown, detail?: unknown): void;
  abstract warn(message: unknown, detail?: unknown): void;
  abstract error(message: unknown, detail?: unknown): void;

  get trace(): string {
    return new Error().stack ?? '';
  }

  /** Where the logger was called. A source position wherever the engine applies source maps to stacks. */
  get ref(): string {
    return refFromMappedStackLine(this.trace.split('\n')[CALLER_LINE] ?? '');
  }
}
