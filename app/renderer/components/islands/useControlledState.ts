/*
 * Keeps a value that belongs either to the component or to its owner. Each render picks the mode
 * anew, and all changes go through one stable setter, which stores the next value only when
 * uncontrolled and then tells `onChange`. Two effects log a switch of mode or a changed default,
 * without touching the value.
 */
import { useEffect, useRef, useState } from 'react';
import { useEvent } from './useEvent';

const describe = (isControlled: boolean) => (isControlled ? 'controlled' : 'uncontrolled');

function useMisuseReports(isControlled: boolean, defaultValue: unknown): void {
  const wasControlled = useRef(isControlled);
  const knownDefault = useRef(defaultValue);

  useEffect(() => {
    if (wasControlled.current === isControlled) return;
    console.error(`A component tried to switch from ${describe(wasControlled.current)} to ${describe(isControlled)}`);
    wasControlled.current = isControlled;
  }, [isControlled]);

  useEffect(() => {
    // Identity decides here, so an uncontrolled component whose default is an object written
    // inline is reported after each render that makes a new one.
    if (isControlled || Object.is(knownDefault.current, defaultValue)) return;
    console.error(
      'A component tried to change default value after initialization. You probably need to use a controlled component',
    );
    knownDefault.current = defaultValue;
  }, [isControlled, defaultValue]);
}

/** A value that the owner holds when it passes one, and the component itself otherwise. */
export function useControlledState<Value, ChangeArgs extends unknown[] = [Value]>(
  value: Value | undefined,
  defaultValue: Value,
  onChange?: (...args: ChangeArgs) => void,
  isChanged: (current: Value, next: Value) => boolean = (current, next) => current !== next,
): [Value, (next: Value, changeArgs?: ChangeArgs) => void] {
  const [ownValue, setOwnValue] = useState(defaultValue);
  // Null counts as a value, so an owner can pass it for "nothing chosen" and stay in control.
  const isControlled = value !== undefined;
  const current = isControlled ? value : ownValue;

  const setValue = useEvent((next: Value, changeArgs?: ChangeArgs) => {
    // `current` comes from the latest render, so two calls within one event handler are compared
    // with the same value.
    if (!isChanged(current, next)) return;
    if (!isControlled) setOwnValue(next);
    // Without `changeArgs` the listener gets just the next value: `setValue(5)` ends in
    // `onChange(5)`.
    onChange?.(...(changeArgs ?? ([next] as ChangeArgs)));
  });

  useMisuseReports(isControlled, defaultValue);
  return [current, setValue];
}
