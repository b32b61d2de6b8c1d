/*
 * Gathers the lines of the host, the console lines of pages, the runtime's reports of trouble and
 * uncaught errors into one size-limited file. All of them pass through the same private write,
 * which formats the entry before the file appends it. Building a logger also moves the
 * process-wide error listeners to it.
 */
import { join } from 'node:path';
import type { DesktopRuntime, Off } from '../../../runtime/api';
import { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../container';
import { formatLogEntry, type LogEntry, type LogLevel } from './formatLogEntry';
import { LogFile } from './LogFile';

const MAX_LOG_SIZE_BYTES = 5_242_880;

let stopCatchingErrors: Off | undefined;

/** The process has one such pair of listeners; the newest logger owns it. */
function catchUncaughtErrors(logger: Logger): void {
  const onError = (error: unknown) => logger.error('Unhandled error:', error);
  // The former pair must go first, or an error would be written once for each logger ever built in
  // this process.
  stopCatchingErrors?.();
  // With a listener for uncaught exceptions, Node no longer ends the process on one: it is logged
  // and the application runs on.
  process.on('uncaughtException', onError).on('unhandledRejection', onError);
  stopCatchingErrors = () => process.off('uncaughtException', onError).off('unhandledRejection', onError);
}

function isLoggingOptions(value: unknown): boolean {
  // The key list must match exactly: { withRef: false } is left out of the line, while { withRef:
  // false, a: 1 } gives "withRef,a" and is written as a detail.
  return typeof value === 'object' && value !== null && Object.keys(value).join() === 'withRef';
}

/** Writes the one log of the application. No line reaches the file unmasked, whoever wrote it. */
@injectable()
export class DesktopLogger extends Logger {
  readonly level: LogLevel = 'debug';
  readonly logsFolderPath: string;
  readonly logsPath: string;
  private readonly file: LogFile;

  constructor(@inject(TYPES.Runtime) { app }: DesktopRuntime) {
    super();
    this.logsFolderPath = app.folder('logs');
    this.logsPath = join(this.logsFolderPath, 'main.log');
    this.file = new LogFile(this.logsPath, MAX_LOG_SIZE_BYTES);
    app.on('pageConsole', ({ level, text }) => this.write('renderer', level, text));
    app.on('trouble', (sentence) => this.warn(sentence));
    catchUncaughtErrors(this);
  }

  debug(message: unknown, detail?: unknown): void {
    this.write('main', 'debug', message, detail);
  }

  info(message: unknown, detail?: unknown): void {
    this.write('main', 'info', message, detail);
  }

  warn(message: unknown, detail?: unknown): void {
    this.write('main', 'warn', message, detail);
  }

  error(message: unknown, detail?: unknown): void {
    this.write('main', 'error', message, detail);
  }

  private write(processType: LogEntry['processType'], level: LogLevel, message: unknown, detail?: unknown): void {
    // Only undefined counts as no detail; null is written.
    const values = detail === undefined || isLoggingOptions(detail) ? [message] : [message, detail];
    this.file.append(formatLogEntry({ time: new Date(), processType, level, values }));
  }
}
