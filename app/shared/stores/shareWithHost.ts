import type { StoreApi } from 'zustand';
import { IpcStoreProxyEvent } from '../channels/names';
import { findHostBridge } from '../HostBridge';
import type { StoreRequest } from '../records/storeProxy';

function withoutFunctions(value: unknown): unknown {
  const isData = (member: unknown) => typeof member !== 'function';
  if (Array.isArray(value)) return value.filter(isData).map(withoutFunctions);
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(
    Object.entries(value)
      .filter(([, member]) => isData(member))
      .map(([key, member]) => [key, withoutFunctions(member)]),
  );
}

async function serve(state: object, { type, property, args = [] }: StoreRequest): Promise<unknown> {
  const member: unknown = Object.hasOwn(state, property) ? Reflect.get(state, property) : undefined;
  if (type === 'get') return member;
  return typeof member === 'function' ? member.apply(state, args) : undefined;
}

/** Answers the host's requests for this store and reports each change, for the life of the page. */
export function shareWithHost(
  store: Pick<StoreApi<object>, 'getState' | 'subscribe'>,
  storeName: string | undefined,
): void {
  if (!storeName) throw new Error('You cant create shared store without name!');
  const ipc = findHostBridge()?.ipc;
  if (!ipc) throw new Error(`This page cannot share the store ${storeName}`);

  ipc.on(IpcStoreProxyEvent.request, async (_event, request) => {
    if (request.storeName !== storeName) return;
    const { requestId } = request;
    try {
      ipc.send(IpcStoreProxyEvent.response, { requestId, result: await serve(store.getState(), request) });
    } catch (error) {
      console.error(`${storeName}.${request.property} failed`, error);
      ipc.send(IpcStoreProxyEvent.response, {
        requestId,
        error: error instanceof Error ? error.message : String(error),
      });
    }
  });
  store.subscribe((state) => {
    ipc.send(IpcStoreProxyEvent.stateChanged, { storeName, state: withoutFunctions(state) as Record<string, unknown> });
  });
}
