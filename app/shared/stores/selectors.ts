import type { ExtractState, StoreApi } from 'zustand';
import { shallow } from 'zustand/shallow';
import { useStoreWithEqualityFn } from 'zustand/traditional';

type ReadableStore<State> = Pick<StoreApi<State>, 'getState' | 'getInitialState' | 'subscribe'>;

type WithSelectors<Store> = Store & {
  use: { [Key in keyof ExtractState<Store>]-?: () => ExtractState<Store>[Key] };
};

/** Adds `use.field()` for each field that the state has now. */
export function createSelectorsModule<Store extends ReadableStore<object>>(store: Store): WithSelectors<Store> {
  const select = store as unknown as (selector: (state: Record<string, unknown>) => unknown) => unknown;
  const hooks = Object.keys(store.getState()).map((key) => [key, () => select((state) => state[key])]);
  return Object.assign(store, { use: Object.fromEntries(hooks) });
}

export function useStore<State, Selected>(
  store: ReadableStore<State>,
  selector: (state: State) => Selected,
  isEqual: (previous: Selected, next: Selected) => boolean = shallow,
): Selected {
  return useStoreWithEqualityFn(store, selector, isEqual);
}
