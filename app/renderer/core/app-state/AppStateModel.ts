/*
 * Holds the app state in one Backbone model, three of whose attributes are models themselves. A
 * plain record given to `set` is merged into the nested model of that name, and a change inside
 * one is passed on as an event of the outer model, so a listener needs only the outer one. `clear`
 * resets the nested models in place, and `toJSON` flattens them into a plain record for storage.
 */
import Backbone from 'backbone';
import { DEFAULT_REGIONAL_RECORD } from '../formats';
import type { AppStateAttributes } from './records';

/**
 * The event need not bear the attribute's name: a change inside `dialerInfo` is heard as
 * `change:featuresInfo`.
 */
const NESTED = {
  infoPanel: {
    defaults: { closed: false, darkTheme: false, skipConferenceRate: false },
    event: 'change:infoPanel',
  },
  localTimeAndDateFormat: { defaults: DEFAULT_REGIONAL_RECORD, event: 'change:localTimeAndDateFormat' },
  dialerInfo: { defaults: { telephony: null, available: null }, event: 'change:featuresInfo' },
};

const NEVER_SAVED = ['room', 'chat', 'chatID', 'currentContainer', 'hasGroupSearch'];

type Attributes = Record<string, unknown>;

/** The nested models keep their identity for the state's whole life, because views hold them and listen to them. */
export class AppStateModel extends Backbone.Model {
  readonly chatsScrollPositions = new Map<string, unknown>();

  initialize(): void {
    for (const [name, { defaults, event }] of Object.entries(NESTED)) {
      const nested = new Backbone.Model({ ...defaults, ...this.attributes[name] });
      this.attributes[name] = nested;
      this.listenTo(nested, 'change', () => this.trigger(event, this, nested));
    }
    this.attributes.oAuthNerloOmbra ??= { isSuccess: null };
  }

  get<Name extends keyof AppStateAttributes>(name: Name): AppStateAttributes[Name];
  get(name: string): unknown;
  get(name: string): unknown {
    return super.get(name);
  }

  /** A plain record for a nested model is merged into it. */
  set(name: string | Attributes, value?: unknown, options?: Backbone.ModelSetOptions): this {
    // A copy, because nested names are deleted from it below and the caller's object must stay
    // whole.
    const [changes, setOptions] =
      typeof name === 'string' ? [{ [name]: value }, options] : [{ ...name }, value as Backbone.ModelSetOptions];

    for (const nestedName of Object.keys(NESTED)) {
      const nested = this.attributes[nestedName];
      const record = changes[nestedName];
      // Backbone's constructor calls `set` before `initialize`, when nothing is nested yet. Such
      // records stay plain until `initialize` lays them over the defaults.
      if (!(nested instanceof Backbone.Model)) continue;
      delete changes[nestedName];
      if (record && typeof record === 'object') {
        nested.set(record instanceof Backbone.Model ? record.attributes : record, setOptions);
      }
    }
    return super.set(changes, setOptions);
  }

  clear(options?: Backbone.Silenceable): this {
    for (const [name, { defaults }] of Object.entries(NESTED)) {
      this.attributes[name].clear({ silent: true }).set(defaults, options);
    }
    // Backbone clears by calling `set` with undefined for each name, which passes over the nested
    // models and removes the rest.
    return super.clear(options);
  }

  toJSON(): Attributes {
    return Object.fromEntries(
      Object.entries(this.attributes)
        .filter(([name]) => !NEVER_SAVED.includes(name))
        .map(([name, value]) => [name, value instanceof Backbone.Model ? value.toJSON() : value]),
    );
  }
}
