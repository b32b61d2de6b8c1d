import type { Store } from '../../../shared/stores';

const LONG_LOAD_MS = 10_000;

/** An outside page may load for ever. Its buttons come back after a while, so that it can be loaded again. */
export function limitLoading<State extends { isLoading: boolean }>(store: Store<State>): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const giveBack = () => store.setState((state) => void Object.assign(state, { isLoading: false }));
  store.subscribe(
    ({ isLoading }) => isLoading,
    (isLoading) => {
      clearTimeout(timer);
      timer = isLoading ? setTimeout(giveBack, LONG_LOAD_MS) : undefined;
    },
    { fireImmediately: true },
  );
}
