import type Backbone from 'backbone';
import type { TypedEmitter } from './TypedEmitter';

/** Raises what a test wants heard, whole or not: a server may send anything. */
export function raise<Raised>(source: TypedEmitter<Raised>, name: string, ...payload: unknown[]): void {
  (source as unknown as Backbone.Events).trigger(name, ...payload);
}
