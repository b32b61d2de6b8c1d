/*
 * Ties each format setting to its select in one table, so that the view can build texts and
 * selects in a loop.
 */
import type { FormatDateAttributes, RegionalRecord } from '../../core/formats';

/**
 * Keys that hold whole lists. `current` excludes them, so a row cannot name a list where a single
 * entry is due.
 */
type Lists = 'DATE_FORMAT_LIST' | 'TIME_FORMAT_LIST' | 'DATE_FORMAT_CHAT_DIALOG';

interface FormatRow {
  title: string;
  /** The place of its select in the form. */
  slot: string;
  list: Lists;
  /** The entry of the list that holds now. */
  current: Exclude<keyof FormatDateAttributes, Lists>;
  /**
   * Key of the record that receives the id of the chosen entry.
   */
  id: keyof RegionalRecord;
  minWidth: number;
}

export const FORMAT_ROWS: FormatRow[] = [
  {
    title: 'date-format',
    slot: 'date-format-select',
    list: 'DATE_FORMAT_LIST',
    current: 'dateFormatText',
    id: 'dateFormatID',
    minWidth: 150,
  },
  {
    title: 'time-format',
    slot: 'time-format-select',
    list: 'TIME_FORMAT_LIST',
    current: 'timeFormatText',
    id: 'timeFormatID',
    minWidth: 120,
  },
  {
    title: 'date-format-in-chat-dialog',
    slot: 'date-chat-dialog-format-select',
    list: 'DATE_FORMAT_CHAT_DIALOG',
    current: 'dateFormatChatDialogText',
    id: 'dateFormatChatDialogID',
    minWidth: 130,
  },
];
