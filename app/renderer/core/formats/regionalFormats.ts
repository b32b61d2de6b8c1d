/** The user's choice: one row of each table below. */
export interface RegionalRecord {
  dateFormatID: number;
  timeFormatID: number;
  dateFormatChatDialogID: number;
}

export interface TimeFormat {
  format: string;
  fullFormat: string;
}

/** What the date library's long tokens stand for: time, time with seconds, date, date with time, day of a chat. */
export type LongDateFormats = Record<'LT' | 'LTS' | 'LL' | 'LLL' | 'LLLL', string>;

export const REGIONAL_RECORD_KEY = 'localTimeAndDateFormat';

export const DEFAULT_REGIONAL_RECORD: Readonly<RegionalRecord> = {
  dateFormatID: 1,
  timeFormatID: 1,
  dateFormatChatDialogID: 1,
};

export const DATE_FORMAT_LIST = [
  { id: 1, format: 'DD.MM.YYYY' },
  { id: 2, format: 'MM/DD/YYYY' },
  { id: 3, format: 'DD/MM/YYYY' },
  { id: 4, format: 'YYYY/MM/DD' },
  { id: 5, format: 'YYYY-MM-DD' },
] as const;

export const TIME_FORMAT_LIST = [
  { id: 1, format: 'HH:mm', fullFormat: 'HH:mm:ss', nameKey: 'time-24' },
  { id: 2, format: 'hh:mm a', fullFormat: 'hh:mm:ss a', nameKey: 'time-12' },
] as const;

export const DATE_FORMAT_CHAT_DIALOG = [
  { id: 1, format: 'DD MMM' },
  { id: 2, format: 'MMMM DD' },
  { id: 3, format: 'MMM DD' },
] as const;

/** An id that the table does not hold gives its first row. */
export function findFormat<Table extends readonly [{ id: number }, ...{ id: number }[]]>(
  table: Table,
  id: number | undefined,
): Table[number] {
  return table.find((row) => row.id === id) ?? table[0];
}

export function getLongDateFormats(record: Partial<RegionalRecord>): LongDateFormats {
  const date = findFormat(DATE_FORMAT_LIST, record.dateFormatID).format;
  const time = findFormat(TIME_FORMAT_LIST, record.timeFormatID);
  const chatDate = findFormat(DATE_FORMAT_CHAT_DIALOG, record.dateFormatChatDialogID).format;
  return { LT: time.format, LTS: time.fullFormat, LL: date, LLL: `${date} ${time.format}`, LLLL: chatDate };
}

/** Stored text can be anything. Missing or unknown ids are fine: they fall back row by row. */
export function isRegionalRecord(value: unknown): value is RegionalRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
