import type Backbone from 'backbone';
import type { Handlers, TypedEmitter } from '../../core/bus';
import { attempt } from '../../core/logging';

type Source = Pick<Backbone.Events, 'on' | 'off'>;

/** Subscribes one handler to each kind of event, and answers the way to stop. A failure costs that one event. */
export function route<Raised>(source: TypedEmitter<Raised>, handlers: Handlers<Raised>): () => void;
export function route(source: Source, handlers: Backbone.EventMap): () => void;
export function route(source: unknown, handlers: object): () => void {
  const emitter = source as Source;
  const subscription = {};
  for (const [name, handle] of Object.entries<Backbone.EventHandler>(handlers as Backbone.EventMap)) {
    const guarded = (...payload: unknown[]) => attempt(`The event ${name} was not handled`, () => handle(...payload));
    emitter.on(name, guarded, subscription);
  }
  return () => void emitter.off(undefined, undefined, subscription);
}
