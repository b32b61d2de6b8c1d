import type Backbone from 'backbone';
import { localStorageManager } from '../storage';

type ModelClass = abstract new (...args: never[]) => Backbone.Model;

interface ModelOptions {
  defaults?: object | (() => object);
  [member: string]: unknown;
}

/** What `StoredModel` adds. A decorator can't change a class's type: declare the members that the class uses. */
export interface Stored<Record = unknown> {
  /** Null also for a text that is no JSON. */
  stored(): Record | null;
  update(data: Record): void;
}

interface SyncOptions {
  success?(record: unknown): void;
  error?(message: string): void;
  complete?(record: unknown): void;
}

/** Gives the class the members and defaults of `options`. */
export function Model(options: ModelOptions) {
  return (modelClass: ModelClass): void => {
    Object.assign(modelClass.prototype, options);
  };
}

/** A model that `fetch` and `save` keep in page storage under `options.name`, not on the server. */
export function StoredModel(options: ModelOptions & { name: string }) {
  const read = (): unknown => JSON.parse(localStorageManager.get(options.name) ?? 'null');
  const update = (data: unknown) => localStorageManager.set(options.name, JSON.stringify(data));

  function stored(): unknown {
    try {
      return read();
    } catch {
      return null;
    }
  }

  function runStep(method: string, model: Backbone.Model): unknown {
    if (method === 'read') return read();
    const record = model.toJSON();
    if (method === 'delete') localStorageManager.del(options.name);
    else update(record);
    return record;
  }

  function sync(method: string, model: Backbone.Model, callbacks: SyncOptions = {}): void {
    let record: unknown;
    let failure = 'Record Not Found';
    try {
      record = runStep(method, model) ?? undefined;
    } catch (error) {
      console.error(error);
      failure = error instanceof Error ? error.message : String(error);
    }

    if (record) {
      model.trigger('sync', model, record, callbacks);
      callbacks.success?.(record);
    } else {
      callbacks.error?.(failure);
    }
    callbacks.complete?.(record);
  }

  return Model({ ...options, stored, update, sync });
}
