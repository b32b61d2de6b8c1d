/*
 * Runs the calendar's state hook and shares its result through context, adding the selection mode,
 * which the hook takes but does not return. The merged object is memoized, so a render that
 * changes neither part hands on the same object.
 */
import { type ReactNode, useMemo } from 'react';
import { createStrictContext, useStrictContext } from '../../islands';
import { type CalendarOptions, type CalendarState, useCalendarState } from './useCalendarState';

const CalendarContext = createStrictContext<CalendarState & Pick<CalendarOptions, 'selectionMode'>>();

export const useCalendar = () => useStrictContext(CalendarContext);

export function CalendarProvider({ children, ...options }: CalendarOptions & { children?: ReactNode }) {
  const state = useCalendarState(options);
  const { selectionMode } = options;
  const shared = useMemo(() => ({ ...state, selectionMode }), [state, selectionMode]);
  return <CalendarContext value={shared}>{children}</CalendarContext>;
}
