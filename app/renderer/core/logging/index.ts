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

declare module '../injector' {
  interface PageServices {
    log: WebLogger;
  }
}
