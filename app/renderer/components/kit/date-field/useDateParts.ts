import { useEffect, useState } from 'react';
import { useControlledState, useEvent } from '../../islands';
import type { DateLimits } from '../dates';
import { checkDate, type DatePartKind, type DateParts, formDate, partsOf, VALIDATION_RESULT } from './dateParts';

type ChangeArgs = [date: Date | null, details: { validationResult: VALIDATION_RESULT | null }];

export interface DateValueProps {
  value?: Date | null;
  defaultValue?: Date | null;
  onChange?: (...args: ChangeArgs) => void;
}

/** Keeps the three shown parts and the reported date in step. */
export function useDateParts({ value, defaultValue = null, onChange }: DateValueProps, limits: DateLimits) {
  const [date, setDate] = useControlledState<Date | null, ChangeArgs>(value, defaultValue, onChange);
  const [parts, setParts] = useState(() => partsOf(date));
  const [followedTime, setFollowedTime] = useState(date?.getTime());
  // Typing passes through numbers that form no date ("0" on the way to "05"): that must not empty the other parts.
  const [isHalfTyped, setHalfTyped] = useState(false);
  const dateCheck = checkDate(date, limits);
  const formed = formDate(parts, limits);

  if (!Object.is(date?.getTime(), followedTime)) {
    setFollowedTime(date?.getTime());
    setHalfTyped(false);
    if (date ? dateCheck !== VALIDATION_RESULT.INVALID_DATE : !isHalfTyped) setParts(partsOf(date));
  }

  function report(next: DateParts) {
    const { date: nextDate, validationResult } = formDate(next, limits);
    setParts(nextDate ? partsOf(nextDate) : next);
    setDate(nextDate, [nextDate, { validationResult }]);
    return nextDate;
  }

  function changePart(part: DatePartKind, number: number | null) {
    const reported = report({ ...parts, [part]: number });
    setHalfTyped(!reported && number !== null);
  }

  // Parts that the limits refused count as soon as the limits move to include them.
  const reportIfNowAllowed = useEvent(() => !date && formed.date && report(parts));
  const limitDays = `${limits.minDate.toDateString()} ${limits.maxDate.toDateString()}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when, and only when, a limit moves to another day
  useEffect(() => void reportIfNowAllowed(), [limitDays]);

  return { parts, changePart, hasError: !!(dateCheck ?? formed.validationResult) };
}
