/*
 * Tests the store factories on one small counter: sharing with the host, persistence, resetting
 * and use in components. Sharing is checked from the host's side, by emitting requests on the fake
 * host and reading what the page sent back. Host, page storage and mocks are renewed around each
 * test, since a stored count would otherwise turn up in the next one.
 */
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import {
  createPersistStoreModule,
  createSelectorsModule,
  createSharedStoreModule,
  createStoreModule,
  resetAllStores,
  type StoreInitializer,
  useStore,
} from '../../../shared/stores';
import { type InstalledFakeHost, installFakeHost } from './testing';

interface Counter {
  count: number;
  items: { label: string; run?: () => void }[];
  add(step: number): Promise<number>;
  fail(): void;
}

/**
 * Holds a function inside a list on purpose, to show what happens to functions below the top
 * level.
 */
const counter: StoreInitializer<Counter> = (set, get) => ({
  count: 0,
  items: [{ label: 'one', run: () => {} }],
  async add(step) {
    set((draft) => {
      draft.count += step;
    });
    // Read again after `set`, so the answer is the new count and not the one before the step.
    return get().count;
  },
  fail() {
    throw new Error('Not today');
  },
});

let host: InstalledFakeHost;
beforeEach(() => {
  host = installFakeHost();
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  host.uninstall();
  localStorage.clear();
  vi.restoreAllMocks();
});

// A field called as an action and an inherited name are answered without a result or an error, so
// the host does not wait in vain.
test.each([
  ['a field', { type: 'get', property: 'count' }, { result: 0 }],
  ['an action', { type: 'set', property: 'add', args: [5] }, { result: 5 }],
  ['a field called as an action', { type: 'set', property: 'count' }, {}],
  ['an inherited name', { type: 'set', property: 'toString' }, {}],
  ['an action that throws', { type: 'set', property: 'fail' }, { error: 'Not today' }],
] as const)('the host gets exactly one answer for %s', async (_case, request, answer) => {
  // This second store hears the same request; if it answered too, there would be two responses and
  // the comparison would fail.
  createSharedStoreModule(counter, { name: 'other' });
  createSharedStoreModule(counter, { name: 'counter' });
  host.emit('STORE_PROXY_REQUEST', { ...request, args: [5], storeName: 'counter', requestId: 'r1' });
  await expect.poll(() => host.sentOn('STORE_PROXY_RESPONSE')).toEqual([[{ requestId: 'r1', ...answer }]]);
});

test('each change reaches the host without functions at any depth', async () => {
  await createSharedStoreModule(counter, { name: 'counter' }).getState().add(2);
  // The strict comparison matters: `toEqual` would also accept a `run` key that is left with the
  // value undefined.
  expect(host.sentOn('STORE_STATE_CHANGED')).toStrictEqual([
    [{ storeName: 'counter', state: { count: 2, items: [{ label: 'one' }] } }],
  ]);
});

test('a store without a name works, but is not shared', async () => {
  expect(await createSharedStoreModule(counter).getState().add(1)).toBe(1);
  // The mistake is logged and not thrown, so the page goes on with a store of its own.
  expect(console.error).toHaveBeenCalledWith(new Error('You cant create shared store without name!'));
  expect(host.sent).toEqual([]);
});

// The name inside `persist` loses to that of the store. The second store starts with 3, read
// before anything is awaited.
test("a persisted store comes back from page storage, under the store's name", async () => {
  const options = { name: 'counter', persist: { name: 'ignored', version: 1 } };
  await createPersistStoreModule(counter, options).getState().add(3);
  expect(Object.keys(localStorage)).toEqual(['counter']);
  expect(createPersistStoreModule(counter, options).getState().count).toBe(3);
});

// The counter has no `reset` and keeps its 1; the draft brings its own and is emptied.
test('resetting reaches the stores that can be reset and leaves the others alone', async () => {
  const lasting = createStoreModule(counter);
  const draft = createStoreModule<{ text: string; reset(): void }>((set) => ({
    text: 'Hello',
    reset: () => set({ text: '' }),
  }));
  await lasting.getState().add(1);
  resetAllStores();
  expect([lasting.getState().count, draft.getState().text]).toEqual([1, '']);
});

/**
 * Made once for the module, so its count lasts; the test below relies on starting from 0.
 */
const store = createSelectorsModule(createStoreModule(counter));

function Count() {
  // The selector returns a new object at each call, so the hook has to compare contents; by
  // identity each result would look like a change.
  const { doubled } = useStore(store, (state) => ({ doubled: state.count * 2 }));
  return `${store.use.count()} ${doubled}`;
}

test('components follow a field, and a selection that is made anew each time', async () => {
  const place = document.createElement('div');
  const root = createRoot(place);
  onTestFinished(() => root.unmount());
  root.render(<Count />);
  await expect.poll(() => place.textContent).toBe('0 0');
  await store.getState().add(4);
  await expect.poll(() => place.textContent).toBe('4 8');
});
