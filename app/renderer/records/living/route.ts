import type Backbone from 'backbone';
import { attempt } from '../../core/logging';

/** Subscribes one handler to each kind of event, and answers the way to stop. A failure costs that one event. */
export function route(source: Backbone.Events, handlers: Record<string, Backbone.EventHandler>): () => void {
  const subscription = {};
  for (const [name, handle] of Object.entries(handlers)) {
    const guarded = (...payload: unknown[]) => attempt(`The event ${name} was not handled`, () => handle(...payload));
    source.on(name, guarded, subscription);
  }
  return () => void source.off(undefined, undefined, subscription);
}
