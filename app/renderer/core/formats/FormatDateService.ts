/*
 * Keeps the user's choice of date and time formats as a record of three ids and turns it into
 * option lists, chosen options and long date patterns. The constructor takes the record from page
 * storage and announces it to the app; later setLocalTimeAndDateFormat copies the app state's
 * record back. Changes made through formattingList go to memory and storage, but are announced
 * only when updateFormatState is called.
 */
import Backbone from 'backbone';
import { APP_EVENTS, channel } from '../bus';
import { localStorageManager } from '../storage';
import {
  DATE_FORMAT_CHAT_DIALOG,
  DATE_FORMAT_LIST,
  DEFAULT_REGIONAL_RECORD,
  findFormat,
  getLongDateFormats,
  isRegionalRecord,
  type LongDateFormats,
  REGIONAL_RECORD_KEY,
  type RegionalRecord,
  TIME_FORMAT_LIST,
} from './regionalFormats';

/** One line of a select in the settings. */
interface FormatOption {
  id: number;
  text: string;
  format: string;
  fullFormat?: string;
}

interface ChosenFormats {
  dateFormatText: FormatOption;
  timeFormatText: FormatOption;
  dateFormatChatDialogText: FormatOption;
}

export type FormatDateAttributes = ChosenFormats &
  Record<'DATE_FORMAT_LIST' | 'TIME_FORMAT_LIST' | 'DATE_FORMAT_CHAT_DIALOG', FormatOption[]>;

function toPatternOption({ id, format }: { id: number; format: string }): FormatOption {
  return { id, text: format, format };
}

/**
 * Without an answer from the localization channel the key itself is shown.
 */
function toTimeOption({ id, format, fullFormat, nameKey }: (typeof TIME_FORMAT_LIST)[number]): FormatOption {
  const name = channel('localization-channel').request(APP_EVENTS.LOCALIZATION_GET_TEXT, nameKey);
  return { id, text: name ?? nameKey, format, fullFormat };
}

/** Carries the user's regional record between page storage, the app state and the settings. */
export class FormatDateService {
  localTimeAndDateFormat: RegionalRecord = { ...DEFAULT_REGIONAL_RECORD };
  DATE_FORMAT_LIST: FormatOption[] = [];
  TIME_FORMAT_LIST: FormatOption[] = [];
  DATE_FORMAT_CHAT_DIALOG: FormatOption[] = [];

  /**
   * Without a usable stored record the defaults stay and nothing is announced. The event fires
   * during construction, so only listeners attached before that hear it.
   */
  constructor() {
    const stored = localStorageManager.getFromJson(REGIONAL_RECORD_KEY);
    if (!isRegionalRecord(stored)) return;
    this.localTimeAndDateFormat = stored;
    this.updateFormatState();
  }

  getInstance(): this {
    return this;
  }

  /**
   * Resets the record in memory only: this step neither stores nor announces it.
   */
  default(): void {
    this.localTimeAndDateFormat = { ...DEFAULT_REGIONAL_RECORD };
  }

  initDateFormat(): void {
    this.DATE_FORMAT_LIST = DATE_FORMAT_LIST.map(toPatternOption);
    this.TIME_FORMAT_LIST = TIME_FORMAT_LIST.map(toTimeOption);
    this.DATE_FORMAT_CHAT_DIALOG = DATE_FORMAT_CHAT_DIALOG.map(toPatternOption);
  }

  /**
   * Works from the record and the tables, not from the lists above, so it needs no initDateFormat
   * first; an unknown id gives the first row.
   */
  getCustomizationFormatText(): ChosenFormats {
    const { dateFormatID, timeFormatID, dateFormatChatDialogID } = this.localTimeAndDateFormat;
    return {
      dateFormatText: toPatternOption(findFormat(DATE_FORMAT_LIST, dateFormatID)),
      timeFormatText: toTimeOption(findFormat(TIME_FORMAT_LIST, timeFormatID)),
      dateFormatChatDialogText: toPatternOption(findFormat(DATE_FORMAT_CHAT_DIALOG, dateFormatChatDialogID)),
    };
  }

  createModelFormatDate(): Backbone.Model<FormatDateAttributes> {
    this.formattingList(this.localTimeAndDateFormat);
    // The lists of the start-up were built before the dictionary was there to name the time formats.
    this.initDateFormat();
    return new Backbone.Model<FormatDateAttributes>({
      DATE_FORMAT_LIST: this.DATE_FORMAT_LIST,
      TIME_FORMAT_LIST: this.TIME_FORMAT_LIST,
      DATE_FORMAT_CHAT_DIALOG: this.DATE_FORMAT_CHAT_DIALOG,
      ...this.getCustomizationFormatText(),
    });
  }

  /**
   * More than a getter: it first takes over the app state's record, which also rebuilds the lists
   * and writes page storage.
   */
  getCustomizationFormat(): LongDateFormats {
    this.setLocalTimeAndDateFormat();
    return getLongDateFormats(this.localTimeAndDateFormat);
  }

  /** Makes the record the current one and stores it. */
  formattingList(record: RegionalRecord): void {
    this.localTimeAndDateFormat = record;
    // Picks the three ids, so other attributes that came with the app state's model are not
    // stored.
    const { dateFormatID, timeFormatID, dateFormatChatDialogID } = record;
    localStorageManager.setAsJson(REGIONAL_RECORD_KEY, { dateFormatID, timeFormatID, dateFormatChatDialogID });
  }

  updateFormatState(): void {
    channel('app-channel').trigger(APP_EVENTS.APP_DATEFORMAT_SET, this.localTimeAndDateFormat);
  }

  /** Takes over the record that the app state holds. */
  setLocalTimeAndDateFormat(): void {
    this.initDateFormat();
    const state = channel('app-channel').request(APP_EVENTS.APP_STATE_REQUEST);
    const formats: Backbone.Model<RegionalRecord> | undefined = state?.get('localTimeAndDateFormat');
    // Ids that the state lacks come from the defaults: a lone dateFormatID of 4 becomes 4, 1, 1.
    // With no state at all the defaults replace the stored record.
    this.formattingList({ ...DEFAULT_REGIONAL_RECORD, ...formats?.attributes });
  }
}
