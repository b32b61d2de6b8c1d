/*
 * Lets React components follow Backbone-style emitters. One hook subscribes in an effect and
 * unsubscribes on cleanup, and two others build on it: a mirror, which reads a model or collection
 * into plain data again after each event, and a holder, which keeps the payload of the last event.
 * The model and collection hooks go through the mirror, the bus and channel hooks through the
 * holder.
 */
import type Backbone from 'backbone';
import { useEffect, useMemo, useReducer, useState } from 'react';
import {
  type BusEvents,
  type ChannelName,
  type Channels,
  channel,
  type EventName,
  eventBus,
  type Payload,
} from '../../core/bus';
import { useEvent } from './useEvent';

export const MVC_MODEL_EVENT = { CHANGE: 'change', DESTROY: 'destroy', REMOVE: 'remove', UPDATE: 'update' } as const;

export const MVC_COLLECTION_EVENT = { ADD: 'add', REMOVE: 'remove', RESET: 'reset', UPDATE: 'update' } as const;

interface Subscription {
  event: string;
  listenType?: 'on' | 'once';
}

type Emitter = Pick<Backbone.EventsMixin, 'on' | 'once' | 'off'> | Backbone.Events;

function useSubscription<Payload>(
  emitter: Emitter,
  { event, listenType = 'on' }: Subscription,
  callback: (payload: Payload) => void,
): void {
  // The handler keeps one identity across renders, so an inline callback does not cause a new
  // subscription, and `off` gets the very function that was registered.
  const handler = useEvent(callback);
  useEffect(() => {
    emitter[listenType](event, handler);
    return () => void emitter.off(event, handler);
  }, [emitter, event, listenType, handler]);
}

/** Reads the source again at each of its events, and at once when it is another source. */
function useMirror<Source extends Emitter, Data>(
  source: Source,
  subscription: Subscription,
  read: (source: Source) => unknown,
): Data {
  // The count is never shown. Raising it forces a render and, as a dependency of the memo,
  // discards the old reading.
  const [eventCount, countEvent] = useReducer((count: number) => count + 1, 0);
  useSubscription(source, subscription, () => countEvent());
  // biome-ignore lint/correctness/useExhaustiveDependencies: the source changes in place; the count tells when
  return useMemo(() => read(source) as Data, [source, read, eventCount]);
}

type MirroredModel = Backbone.Model & { toComponentJSON?(): unknown };

/**
 * Both readers live at module level to keep their identity; an inline function would make the memo
 * read again on each render.
 */
const readJSON = (source: { toJSON(): unknown }) => source.toJSON();
/**
 * Falls back to `toJSON` when the model has no `toComponentJSON`, and also when that method gives
 * null or undefined.
 */
const readComponentJSON = (model: MirroredModel) => model.toComponentJSON?.() ?? model.toJSON();

export function useMvcModel<Data = Record<string, unknown>>({
  model,
  useComponentJSON = false,
  ...subscription
}: Subscription & { model: MirroredModel; useComponentJSON?: boolean }): { modelData: Data } {
  return { modelData: useMirror(model, subscription, useComponentJSON ? readComponentJSON : readJSON) };
}

export function useMvcCollection<Data = Record<string, unknown>>({
  collection,
  ...subscription
}: Subscription & { collection: Emitter & { toJSON(): unknown } }): { collectionData: Data[] } {
  return { collectionData: useMirror(collection, subscription, readJSON) };
}

function useLatestPayload<Payload>(emitter: Emitter, subscription: Subscription): { payload?: Payload } {
  const [latest, setLatest] = useState<{ payload?: Payload }>({});
  // The fresh object makes each event cause a render, even if the same payload comes twice. Only
  // the first argument of the event is kept, and before any event the result is an empty object.
  useSubscription(emitter, subscription, (payload: Payload) => setLatest({ payload }));
  return latest;
}

export function useMvcGlobalEvent<Event extends EventName<BusEvents>>(
  subscription: Subscription & { event: Event },
): { payload?: Payload<BusEvents, Event>[0] } {
  return useLatestPayload(eventBus as unknown as Emitter, subscription);
}

export function useChannelEvent<Name extends ChannelName, Event extends EventName<Channels[Name]>>(
  subscription: Subscription & { channel: Name; event: Event },
): { payload?: Payload<Channels[Name], Event>[0] } {
  return useLatestPayload(channel(subscription.channel) as unknown as Emitter, subscription);
}
