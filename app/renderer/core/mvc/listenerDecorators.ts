export const MODEL_LISTENERS = '___model-listeners___';
export const COLLECTION_LISTENERS = '___collection-listeners___';

export interface ListenerRecord {
  name: string;
  eventName: string;
}

// Each class gets its own copy of what it inherits: a subclass must not rewire its base or its siblings.
function declareListener(list: string, eventName: string) {
  return (target: object, name: string): void => {
    if (typeof Reflect.get(target, name) !== 'function') throw new Error(`Couldnt find method:${name}`);
    const declared: ListenerRecord[] = Reflect.get(target, list) ?? [];
    const others = declared.filter((record) => record.name !== name || record.eventName !== eventName);
    Reflect.set(target, list, [...others, { name, eventName }]);
  };
}

/** Declares the method as a listener of the view's model; the `View` decorator binds it. */
export function ListenToModel(eventName: string) {
  return declareListener(MODEL_LISTENERS, eventName);
}

export function ListenToCollection(eventName: string) {
  return declareListener(COLLECTION_LISTENERS, eventName);
}

/** Binds a DOM event, "click .js-close", or "click" alone for the view's root. */
export function Event(eventSpec: string) {
  return (target: object, name: string): void => {
    const declared: Record<string, unknown> | (() => object) | undefined = Reflect.get(target, 'events');
    const events =
      typeof declared === 'function'
        ? function (this: unknown) {
            return { ...declared.call(this), [eventSpec]: name };
          }
        : { ...declared, [eventSpec]: name };
    Reflect.set(target, 'events', events);
  };
}
