import type Backbone from 'backbone';
import type { TypedEmitter } from './TypedEmitter';

/** For tests that name events in their tables. */
export function untyped<Raised>(source: TypedEmitter<Raised>): Backbone.Events {
  return source as unknown as Backbone.Events;
}

/** Raises what a test wants heard, whole or not: a server may send anything. */
export function raise<Raised>(source: TypedEmitter<Raised>, name: string, ...payload: unknown[]): void {
  untyped(source).trigger(name, ...payload);
}
