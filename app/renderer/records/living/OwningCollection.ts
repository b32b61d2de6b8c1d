import Backbone from 'backbone';
import { BaseCollection } from '../../connection/rest';

interface Releasable {
  release?(): void;
  /** Takes up a released record again. */
  revive?(): void;
}

/** The framework's own two steps through which every record enters and leaves a collection. Its types hide them. */
interface Steps {
  _prepareModel(given: unknown, options?: unknown): Releasable | false;
  _removeReference(item: Releasable, options?: unknown): void;
}

const makers = new WeakMap<object, object>();

/** Ends the records that it made from plain entries when they leave it. One that came ready-made is its maker's. */
export class OwningCollection<Item extends Backbone.Model & Releasable = Backbone.Model> extends BaseCollection<Item> {
  /** Empties the collection without an event: rows go with the view that shows them, not one by one. */
  release(): void {
    this.reset(undefined, { silent: true });
    this.stopListening();
  }
}

const framework = Backbone.Collection.prototype as unknown as Steps;

Object.assign(OwningCollection.prototype, {
  _prepareModel(given, options) {
    const item = framework._prepareModel.call(this, given, options);
    if (item && item !== given) makers.set(item, this);
    else if (item && makers.get(item) === this) item.revive?.();
    return item;
  },

  _removeReference(item, options) {
    framework._removeReference.call(this, item, options);
    if (makers.get(item) === this) item.release?.();
  },
} satisfies Steps);
