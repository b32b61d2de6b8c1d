import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { clockDuration } from '../formats';
import { localizationManager } from '../i18n';
import {
  formatCallBlockDay,
  formatChatBlockDay,
  formatChatDate,
  formatDate,
  formatDuration,
  formatFullDate,
  formatLastSeenDate,
  formatMediaDate,
  formatMessageDate,
  formatTimeDigits,
  generateDefaultGroupName,
  prettifyTime,
  toHMS,
} from '.';

const at = (day: string, time = '09:05') => new Date(`${day}T${time}`).getTime();

stageEachTest({ language: 'en' });
beforeEach(() => void vi.setSystemTime(at('2025-03-20', '12:00')));
afterEach(() => void vi.useRealTimers());

test.each([
  ['2025-03-20', '09:05', 'Today', 'at  09:05', 'Today', 'March'],
  ['2025-03-19', '19.03.2025', 'Yesterday', 'yesterday at 09:05', 'Yesterday', 'March'],
  ['2025-03-13', '13.03.2025', 'Thursday, 13 Mar.', '13.03.2025 at 09:05', 'Thursday, 13 Mar.', 'March'],
  ['2025-03-11', '11.03.2025', '11 Mar.', '11.03.2025 at 09:05', '11 Mar.', 'March'],
  ['2024-04-01', '01.04.2024', '01 Apr., 2024', '01.04.2024 at 09:05', '01 Apr., 2024', 'April'],
  ['2024-03-20', '20.03.2024', '20 Mar., 2024', '20.03.2024 at 09:05', '20 Mar., 2024', 'March 2024'],
])('%s in the chat list, the call list, a profile, a chat and the shared media', (day, ...expected) => {
  const formatters = [formatChatDate, formatCallBlockDay, formatLastSeenDate, formatChatBlockDay, formatMediaDate];
  expect(formatters.map((format) => format(at(day)))).toEqual(expected);
  expect(formatters.map((format) => format(String(at(day))))).toEqual(expected);
});

test.each([1, 2, 3, 4, 5])(
  'a day written in date format %i is read back with day and month in their places',
  (dateFormatID) => {
    localizationManager.handleDateFormat({ dateFormatID, timeFormatID: 1, dateFormatChatDialogID: 1 });
    expect(formatChatBlockDay(formatFullDate(at('2025-02-03'), 'LL'))).toBe('03 Feb.');
  },
);

test('a missing time is not shown as now', () => {
  expect([undefined, null, 'soon'].map(formatMessageDate)).toEqual(['', '', '']);
  expect(formatDate(undefined, 'LL')).toBeNull();
  expect(formatDate(at('2025-02-03'), 'MMM Do, YYYY')).toBe('Feb. 3rd, 2025');
});

test('a new group is named after the moment', () => {
  expect(generateDefaultGroupName()).toBe('Meeting_20.03.2025_12:00');
});

test.each([
  [999, ''],
  [65_000, '1 min  5 sec'],
  [7_200_000, '2 h'],
  [86_401_000, '1 d    1 sec'],
])('%i ms last "%s"', (durationMs, shown) => {
  expect(formatDuration(durationMs)).toBe(shown);
});

test('clocks', () => {
  expect(toHMS('3725.9')).toEqual({ hours: 1, minutes: 2, seconds: 5 });
  expect([3725, 59.9, Number.NaN].map(prettifyTime)).toEqual(['02:05', '00:59', '00:00']);
  expect(formatTimeDigits(6005)).toEqual({ minutes: '100', seconds: '05' });
  expect([303_999, 3_723_000, 90_000_000, -5, Number.NaN].map(clockDuration)).toEqual([
    ...['05:03', '01:02:03', '25:00:00', '00:00', '00:00'],
  ]);
});
