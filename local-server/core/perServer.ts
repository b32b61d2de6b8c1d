import type { ServerState } from './ServerState';

/** What an area keeps in memory, one for each server: made at first use, ended and forgotten by a reset or the close. */
export function perServer<Value>(
  make: (state: ServerState) => Value,
  end?: (value: Value) => unknown,
): (state: ServerState) => Value {
  const values = new WeakMap<ServerState, Value>();
  return (state) => {
    if (!values.has(state)) {
      const value = make(state);
      values.set(state, value);
      state.endings.push(() => {
        values.delete(state);
        return end?.(value);
      });
    }
    return values.get(state) as Value;
  };
}
