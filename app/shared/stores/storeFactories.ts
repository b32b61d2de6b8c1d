import type { StateCreator } from 'zustand';
import { devtools, persist, subscribeWithSelector } from 'zustand/middleware';
import { immer } from 'zustand/middleware/immer';
import { createWithEqualityFn } from 'zustand/traditional';
import { isInsideHost } from '../HostBridge';
import { shareWithHost } from './shareWithHost';
import type { PersistStore, PersistStoreOptions, Store, StoreInitializer, StoreOptions } from './types';

export const resettableStores = new Set<{ getState(): { reset(): void } }>();

function isResettable(store: { getState(): object }): store is { getState(): { reset(): void } } {
  return typeof Reflect.get(store.getState(), 'reset') === 'function';
}

function assemble<State extends object>(creator: unknown, { name, equalityFn }: StoreOptions): unknown {
  const store = createWithEqualityFn<State>()(
    devtools(
      subscribeWithSelector(
        creator as StateCreator<State, [['zustand/devtools', never], ['zustand/subscribeWithSelector', never]]>,
      ),
      { name },
    ),
    equalityFn,
  );
  if (isResettable(store)) resettableStores.add(store);
  return store;
}

export function createStoreModule<State extends object>(
  initializer: StoreInitializer<State>,
  options: StoreOptions = {},
): Store<State> {
  return assemble(immer(initializer), options) as Store<State>;
}

export function createPersistStoreModule<State extends object>(
  initializer: StoreInitializer<State>,
  options: PersistStoreOptions<State>,
): PersistStore<State> {
  const creator = immer(initializer) as StateCreator<State, [['zustand/persist', unknown]]>;
  return assemble(persist(creator, { ...options.persist, name: options.name }), options) as PersistStore<State>;
}

/** A store whose fields and actions the host can reach. Outside the host it is a plain store. */
export function createSharedStoreModule<State extends object>(
  initializer: StoreInitializer<State>,
  options: Partial<PersistStoreOptions<State>> = {},
): Store<State> {
  const { name } = options;
  const store: Store<State> =
    options.persist && name
      ? createPersistStoreModule(initializer, { ...options, name })
      : createStoreModule(initializer, options);
  try {
    if (isInsideHost()) shareWithHost(store, name);
  } catch (error) {
    console.error(error);
  }
  return store;
}

export function resetAllStores(): void {
  for (const store of resettableStores) store.getState().reset();
}
