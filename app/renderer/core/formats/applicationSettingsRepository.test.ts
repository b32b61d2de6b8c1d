/*
 * Checks the store together with the repository behind it, from page storage to patterns.
 */
import { expect, test } from 'vitest';

test('components start with the formats that were stored when the page loaded; a gap in a later record is row 1', async () => {
  // Has to be stored before the import below, since the repository reads it once while loading.
  // The chat id 0 has no row and gives row 1.
  localStorage.setItem('localTimeAndDateFormat', '{"dateFormatID":4,"timeFormatID":2,"dateFormatChatDialogID":0}');
  const { RegionalSettingsStore } = await import('./RegionalSettingsStore');
  expect(RegionalSettingsStore.getState()).toMatchObject({
    dateFormat: 'YYYY/MM/DD',
    timeFormat: { format: 'hh:mm a', fullFormat: 'hh:mm:ss a' },
    chatDateFormat: 'DD MMM',
    dateFieldFormatting: { dateParts: ['year', 'month', 'day'], separator: '/' },
  });

  // Names only the chat format, so date and time leave rows 4 and 2 for row 1.
  RegionalSettingsStore.getState().setRegionalSettings({ dateFormatChatDialogID: 3 });
  expect(RegionalSettingsStore.getState()).toMatchObject({
    dateFormat: 'DD.MM.YYYY',
    timeFormat: { format: 'HH:mm' },
    chatDateFormat: 'MMM DD',
  });

  RegionalSettingsStore.getState().setDateFormat(2);
  expect(RegionalSettingsStore.getState().dateFieldFormatting.dateParts).toEqual(['month', 'day', 'year']);
});
