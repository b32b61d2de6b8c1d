export type { DateComponent, DateFieldFormatting } from './applicationSettingsRepository';
export { clockDuration } from './clockDuration';
export { dayjs } from './dayjs';
export { type FormatDateAttributes, FormatDateService } from './FormatDateService';
export { formatClock } from './formatClock';
export { formatDay } from './formatDay';
export { RegionalSettingsStore } from './RegionalSettingsStore';
export {
  DEFAULT_REGIONAL_RECORD,
  getLongDateFormats,
  type LongDateFormats,
  REGIONAL_RECORD_KEY,
  type RegionalRecord,
} from './regionalFormats';
