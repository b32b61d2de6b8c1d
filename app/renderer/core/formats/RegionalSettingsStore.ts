/*
 * Holds the chosen patterns in a store, together with the order and separator of a date field's
 * parts. It starts from the record stored at page load, and each setter turns ids into patterns
 * through the repository's functions before it sets them. The field formatting is derived from the
 * date pattern, so whatever sets one has to set the other in the same step.
 */
import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import {
  applicationSettingsRepository,
  type DateFieldFormatting,
  type RegionalSettings,
} from './applicationSettingsRepository';
import type { RegionalRecord } from './regionalFormats';

interface RegionalSettingsState extends RegionalSettings {
  dateFieldFormatting: DateFieldFormatting;
  setDateFormat(id: number): void;
  setTimeFormat(id: number): void;
  setChatDateFormat(id: number): void;
  setRegionalSettings(record: Partial<RegionalRecord>): void;
}

const { getDateFormat, getTimeFormat, getChatDateFormat, getRegionalSettings, getDateFieldFormatting } =
  applicationSettingsRepository.regionalSettings();

/** The user's patterns, for components. The app state keeps it in step with the stored record. */
export const RegionalSettingsStore = createSelectorsModule(
  createStoreModule<RegionalSettingsState>(
    (set) => ({
      dateFormat: getDateFormat(),
      timeFormat: getTimeFormat(),
      chatDateFormat: getChatDateFormat(),
      dateFieldFormatting: getDateFieldFormatting(),
      setDateFormat(id) {
        // Id 2 gives "MM/DD/YYYY", hence month, day, year and a slash.
        const dateFormat = getDateFormat(id);
        set({ dateFormat, dateFieldFormatting: getDateFieldFormatting(dateFormat) });
      },
      setTimeFormat: (id) => set({ timeFormat: getTimeFormat(id) }),
      setChatDateFormat: (id) => set({ chatDateFormat: getChatDateFormat(id) }),
      // An id missing from the record resets its pattern to the default instead of keeping the
      // current one.
      setRegionalSettings(record) {
        const settings = getRegionalSettings(record);
        set({ ...settings, dateFieldFormatting: getDateFieldFormatting(settings.dateFormat) });
      },
    }),
    { name: 'RegionalSettingsStore' },
  ),
);
