import type { Mutate, StateCreator, StoreApi } from 'zustand';
import type { PersistOptions } from 'zustand/middleware';
import type { UseBoundStoreWithEqualityFn } from 'zustand/traditional';

/** Its `set` takes a partial state, or a function that edits a working copy. */
export type StoreInitializer<State> = StateCreator<State, [['zustand/immer', never]], []>;

type EqualityFn = (previous: unknown, next: unknown) => boolean;

export interface StoreOptions {
  name?: string;
  equalityFn?: EqualityFn;
}

export interface PersistStoreOptions<State> extends StoreOptions {
  /** Also the key of the saved state in page storage, whatever `persist` names. */
  name: string;
  persist?: Partial<PersistOptions<State, Partial<State>>>;
}

type Middleware = [['zustand/subscribeWithSelector', never], ['zustand/immer', never]];

export type Store<State> = UseBoundStoreWithEqualityFn<Mutate<StoreApi<State>, Middleware>>;
export type PersistStore<State> = UseBoundStoreWithEqualityFn<
  Mutate<StoreApi<State>, [...Middleware, ['zustand/persist', Partial<State>]]>
>;
