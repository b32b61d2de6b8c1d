/*
 * Renders small components that print what the date hooks return, then changes the regional
 * formats and the language from outside React. The polled page text shows whether mounted
 * components pick up such changes without being rendered anew by the test.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { I18nStore, localizationManager, useDateTimeFormat, useRegionalDateField } from '.';

const stage = stageEachTest({ language: 'en' });
const year = 2024;
/**
 * Months count from zero, so this is 3 September, 14:07:09; the afternoon hour tells the 24-hour
 * clock from the 12-hour one.
 */
const thisYear = new Date(year, 8, 3, 14, 7, 9);

function Sample() {
  const { formatDate, formatTime, formatChatDate } = useDateTimeFormat();
  const { dateParts, separator, placeholders } = useRegionalDateField();
  return [
    formatDate(thisYear),
    formatTime(thisYear),
    formatTime(thisYear, { fullFormat: true }),
    formatChatDate(thisYear),
    formatChatDate(new Date(2020, 8, 3)),
    dateParts.map((part) => placeholders[part]).join(separator),
  ].join(' | ');
}

function Durations() {
  const { formatDuration, formatSecondDuration } = useDateTimeFormat();
  return [
    formatDuration(3_723_900),
    formatDuration(90_000_000),
    formatSecondDuration(125.8),
    formatSecondDuration(3725),
  ].join(' ');
}

test('a component follows the formats and the language', async () => {
  // Of the same year, and more than a week ago: of such a day the weekday would be told.
  vi.setSystemTime(new Date(year, 11, 1));
  // Registered as a hook so that the real clock returns even when an expectation below fails.
  onTestFinished(() => void vi.useRealTimers());
  const shown = () => stage.page.textContent;
  localizationManager.handleDateFormat({ dateFormatID: 1, timeFormatID: 1, dateFormatChatDialogID: 1 });
  stage.render(<Sample />);
  await expect.poll(shown).toBe(`03.09.${year} | 14:07 | 14:07:09 | 03 Sept. | 03 Sept., 2020 | DD.MM.YYYY`);

  localizationManager.handleDateFormat({ dateFormatID: 2, timeFormatID: 2, dateFormatChatDialogID: 2 });
  await expect
    .poll(shown)
    .toBe(`09/03/${year} | 02:07 pm | 02:07:09 pm | September 03 | September 03, 2020 | MM/DD/YYYY`);

  // Mixes formats from different sets and switches the language as well, so month name and
  // placeholders must change along with the patterns.
  localizationManager.handleDateFormat({ dateFormatID: 5, timeFormatID: 1, dateFormatChatDialogID: 2 });
  I18nStore.getState().setLanguage('ru');
  await expect.poll(shown).toBe(`${year}-09-03 | 14:07 | 14:07:09 | сентябрь 03 | сентябрь 03, 2020 | ГГГГ-ММ-ДД`);
});

// 90,000,000 ms are 25 hours, which must not turn into 01:00:00, and 3725 s are 62 minutes and 5
// seconds, as this format has no hours. The fractions in 3,723,900 ms and 125.8 s are dropped, not
// rounded.
test('a long duration keeps counting instead of wrapping round', async () => {
  stage.render(<Durations />);
  await expect.poll(() => stage.page.textContent).toBe('01:02:03 25:00:00 02:05 62:05');
});
