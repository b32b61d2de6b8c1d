import { Logger } from '../../../shared/logging';

/** The host copies the page's console into its log file, so only errors are let through. */
export class WebLogger extends Logger {
  debug(..._values: unknown[]): void {}

  info(..._values: unknown[]): void {}

  warn(..._values: unknown[]): void {}

  error(...values: unknown[]): void {
    console.error(...values);
  }
}

/** The page's one logger, which is also the service "log". */
export const log = new WebLogger();

/** For work that runs on somebody else's behalf, such as an event's handler: its failure costs one log line. */
export function attempt(failureText: string, work: () => unknown): void {
  try {
    work();
  } catch (error) {
    log.error(failureText, error);
  }
}

declare module '../injector' {
  interface PageServices {
    log: WebLogger;
  }
}
