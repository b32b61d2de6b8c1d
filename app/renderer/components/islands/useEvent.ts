import { useCallback, useLayoutEffect, useRef } from 'react';

type Callback<Args extends unknown[], Result> = (...args: Args) => Result;

/** A function that never changes and calls the callback of the latest render. */
export function useEvent<Args extends unknown[], Result>(callback: Callback<Args, Result>): Callback<Args, Result> {
  const latest = useRef(callback);
  latest.current = callback;
  return useCallback((...args) => latest.current(...args), []);
}

/** The same, but a render counts only once it is committed. */
export function useEventCallback<Args extends unknown[], Result>(
  callback: Callback<Args, Result>,
): Callback<Args, Result> {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args) => latest.current(...args), []);
}
