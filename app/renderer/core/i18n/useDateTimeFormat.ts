/*
 * Gives components date, time and duration formatters that follow the regional settings and
 * language held in stores. The hook subscribes to those stores, so a change renders the component
 * again with new callbacks, while the duration formatters depend on no setting and live outside
 * the hook.
 */
import { useCallback } from 'react';
import { dayjs, formatClock, formatDay, RegionalSettingsStore } from '../formats';
import { I18nStore } from './I18nStore';

type Time = number | Date | string;

/**
 * Hours have no upper limit; minutes are the total reduced by 60. So 5,400,000 ms is 5400 s: 1
 * hour, 90 % 60 = 30 minutes, 0 seconds.
 */
function formatDuration(durationMs: number): string {
  const seconds = Math.floor(durationMs / 1000);
  return formatClock(Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60);
}

function formatSecondDuration(seconds: number): string {
  return formatClock(Math.floor(seconds / 60), Math.floor(seconds) % 60);
}

/** Formatters for components. Each stays the same function until the format or language that it uses changes. */
export function useDateTimeFormat() {
  const dateFormat = RegionalSettingsStore.use.dateFormat();
  const { format, fullFormat } = RegionalSettingsStore.use.timeFormat();
  const chatDateFormat = RegionalSettingsStore.use.chatDateFormat();
  const language = I18nStore.use.language();

  const formatDate = useCallback((time: Time) => dayjs(time).format(dateFormat), [dateFormat]);

  const formatTime = useCallback(
    (time: Time, options?: { fullFormat?: boolean }) => dayjs(time).format(options?.fullFormat ? fullFormat : format),
    [format, fullFormat],
  );

  // The locale is set on this one value, so the language must be among the dependencies.
  const formatChatDate = useCallback(
    (time: Time) => formatDay(dayjs(time).locale(language), chatDateFormat),
    [chatDateFormat, language],
  );

  return { formatDate, formatTime, formatChatDate, formatDuration, formatSecondDuration };
}
