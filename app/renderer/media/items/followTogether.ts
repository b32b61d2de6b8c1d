import type { Known, PlainEmitter, TypedEmitter } from '../../core/bus';

interface Source {
  on(events: string, listener: () => void): unknown;
  off(events: string, listener: () => void): unknown;
}

interface Audience {
  listeners: Set<() => void>;
  tellAll(): void;
}

const audiences = new WeakMap<Source, Map<string, Audience>>();

/**
 * Thousands of items follow the same chat and the same selection. A record rebuilds its whole list of handlers
 * whenever one leaves, so they share one. Answers the way to stop.
 */
export function followTogether<Raised, Names extends string>(
  source: TypedEmitter<Raised>,
  events: Known<Raised, Names>,
  listener: () => void,
): () => void;
export function followTogether(source: PlainEmitter & Source, events: string, listener: () => void): () => void;
export function followTogether(emitter: object, events: string, listener: () => void): () => void {
  const source = emitter as Source;
  const byEvents = audiences.get(source) ?? new Map<string, Audience>();
  audiences.set(source, byEvents);

  const audience: Audience = byEvents.get(events) ?? {
    listeners: new Set(),
    tellAll() {
      for (const tell of [...audience.listeners]) tell();
    },
  };
  byEvents.set(events, audience);
  if (audience.listeners.size === 0) source.on(events, audience.tellAll);
  audience.listeners.add(listener);

  return () => {
    if (audience.listeners.delete(listener) && audience.listeners.size === 0) source.off(events, audience.tellAll);
  };
}
