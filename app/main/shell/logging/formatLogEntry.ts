/*
 * Turns a log entry into finished text: values are joined by spaces, masked, cut into lines and
 * given their heading. Each line ends with a break, so entries can be appended as they are.
 */
import { inspect } from 'node:util';
import { maskSecrets } from '../../../shared/logging';

export type LogLevel = 'debug' | 'info' | 'warn' | 'error';

export interface LogEntry {
  time: Date;
  processType: 'main' | 'renderer';
  level: LogLevel;
  values: unknown[];
}

/**
 * By default inspect stops at nested levels beyond two and shortens long arrays and strings.
 */
const IN_FULL = { depth: null, maxArrayLength: null, maxStringLength: null, breakLength: Infinity, compact: true };

const pad = (value: number, digits = 2) => String(value).padStart(digits, '0');

function formatTime(time: Date): string {
  // Months count from zero, so February arrives as 1 and is written as "02".
  const day = `${time.getFullYear()}-${pad(time.getMonth() + 1)}-${pad(time.getDate())}`;
  return `${day} ${pad(time.getHours())}:${pad(time.getMinutes())}:${pad(time.getSeconds())}.${pad(time.getMilliseconds(), 3)}`;
}

/** Every line of an entry gets the heading, so that a text with line breaks can't pass for lines of the host. */
export function formatLogEntry({ time, processType, level, values }: LogEntry): string {
  const heading = `[${formatTime(time)}] [${processType}] [${level}]`;
  const text = values.map((value) => (typeof value === 'string' ? value : inspect(value, IN_FULL))).join(' ');
  // The pair \r\n is tried first, so it counts as one break and leaves no empty line between.
  return maskSecrets(text)
    .split(/\r\n|[\r\n]/)
    .map((line) => `${heading} ${line}\n`)
    .join('');
}
