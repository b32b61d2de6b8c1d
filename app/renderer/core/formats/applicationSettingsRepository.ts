/*
 * Turns the ids of a regional record into patterns, and a date pattern into the order and
 * separator of a date field's parts. The stored record is read once while the module loads and
 * supplies the default ids of the single getters; later changes in storage are not seen here. In
 * contrast, getRegionalSettings fills gaps from the fixed defaults.
 */
import {
  DATE_FORMAT_CHAT_DIALOG,
  DATE_FORMAT_LIST,
  DEFAULT_REGIONAL_RECORD,
  findFormat,
  isRegionalRecord,
  REGIONAL_RECORD_KEY,
  type RegionalRecord,
  TIME_FORMAT_LIST,
  type TimeFormat,
} from './regionalFormats';

export const DATE_COMPONENT = { DAY: 'day', MONTH: 'month', YEAR: 'year' } as const;

export type DateComponent = (typeof DATE_COMPONENT)[keyof typeof DATE_COMPONENT];

export interface DateFieldFormatting {
  dateParts: DateComponent[];
  separator: string;
}

export interface RegionalSettings {
  dateFormat: string;
  timeFormat: TimeFormat;
  chatDateFormat: string;
}

// Not through the storage manager: it is switched on later than this module loads.
function readStoredRecord(): RegionalRecord {
  try {
    // With nothing stored this parses to null, which is no record, so it ends like a stored number
    // or array: a logged error and the defaults.
    const stored: unknown = JSON.parse(localStorage.getItem(REGIONAL_RECORD_KEY) ?? 'null');
    if (isRegionalRecord(stored)) return stored;
    console.error('[applicationSettingsRepository] Failed while parsing value');
  } catch (error) {
    console.error(error);
  }
  return DEFAULT_REGIONAL_RECORD;
}

const loadTimeRecord = readStoredRecord();

function getDateFormat(id = loadTimeRecord.dateFormatID): string {
  return findFormat(DATE_FORMAT_LIST, id).format;
}

function getTimeFormat(id = loadTimeRecord.timeFormatID): TimeFormat {
  const { format, fullFormat } = findFormat(TIME_FORMAT_LIST, id);
  return { format, fullFormat };
}

function getChatDateFormat(id = loadTimeRecord.dateFormatChatDialogID): string {
  return findFormat(DATE_FORMAT_CHAT_DIALOG, id).format;
}

/**
 * The defaults are filled in here because an undefined id would trigger the getter's default
 * argument and bring in the record from page load.
 */
function getRegionalSettings(record: Partial<RegionalRecord>): RegionalSettings {
  return {
    dateFormat: getDateFormat(record.dateFormatID ?? DEFAULT_REGIONAL_RECORD.dateFormatID),
    timeFormat: getTimeFormat(record.timeFormatID ?? DEFAULT_REGIONAL_RECORD.timeFormatID),
    chatDateFormat: getChatDateFormat(record.dateFormatChatDialogID ?? DEFAULT_REGIONAL_RECORD.dateFormatChatDialogID),
  };
}

/**
 * A pattern that begins with neither month nor year counts as day first: "YYYY-MM-DD" gives year,
 * month, day, and "DD.MM.YYYY" day, month, year.
 */
function getDateParts(pattern: string): DateComponent[] {
  const { DAY, MONTH, YEAR } = DATE_COMPONENT;
  if (pattern.startsWith('MM')) return [MONTH, DAY, YEAR];
  return pattern.startsWith('YYYY') ? [YEAR, MONTH, DAY] : [DAY, MONTH, YEAR];
}

function getDateFieldFormatting(pattern = getDateFormat()): DateFieldFormatting {
  return {
    dateParts: getDateParts(pattern),
    separator: ['/', '-'].find((separator) => pattern.includes(separator)) ?? '.',
  };
}

export const applicationSettingsRepository = {
  /** Called without an id or a pattern, each function answers for the record that was stored when the page loaded. */
  regionalSettings: () => ({
    getDateFormat,
    getTimeFormat,
    getChatDateFormat,
    getRegionalSettings,
    getDateFieldFormatting,
  }),
};
