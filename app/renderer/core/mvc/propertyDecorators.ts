import type Backbone from 'backbone';
import { config, type PageConfig } from '../config';
import { type Injector, injector, type PageServices } from '../injector';

function defineReadonly<Owner>(target: object, property: string, read: (this: Owner) => unknown): void {
  Object.defineProperty(target, property, {
    configurable: true,
    get: read,
    set() {
      throw new Error(`Readonly:${property}`);
    },
  });
}

/** Reads the service at every access, so a factory's key always gives the value in force. */
export function Inject(key: keyof PageServices) {
  return (target: object, property: string): void => {
    defineReadonly<{ injector?: Injector }>(target, property, function () {
      return (this.injector ?? injector).get(key);
    });
  };
}

/** Gives the configuration member of the same name. */
export function InjectConfigProperty(target: object, property: keyof PageConfig): void {
  defineReadonly(target, property, () => config[property]);
}

/** Reads and writes the model attribute of the same name. */
export function Attribute(target: Backbone.Model, property: string): void {
  Object.defineProperty(target, property, {
    configurable: true,
    get(this: Backbone.Model) {
      return this.get(property);
    },
    set(this: Backbone.Model, value: unknown) {
      this.set(property, value);
    },
  });
}

interface ElementOwner {
  $(selector: string): JQuery;
}

/** Looks the elements up at every access, so the property stays right after the next render. */
export function ViewChild(selector: string) {
  return (target: ElementOwner, property: string): void => {
    defineReadonly<ElementOwner>(target, property, function () {
      return this.$(selector);
    });
  };
}
