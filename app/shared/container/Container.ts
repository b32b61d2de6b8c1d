import { argumentsOf } from './decorators';
import type { Identifier } from './identifier';

interface Binder<Service> {
  /** The class is built at the first request, after its constructor arguments from left to right. */
  to(serviceClass: new (...args: never[]) => Service): void;
  toConstant(value: Service): void;
  /** Runs at the first request. For a factory, compute the function. */
  toComputed(compute: (container: Container) => Service): void;
}

/** Every identifier yields one value, made at its first request and kept for the life of the process. */
export class Container {
  private readonly makers = new Map<Identifier, () => unknown>();
  private readonly values = new Map<Identifier, unknown>();
  private readonly underConstruction: Identifier[] = [];

  bind<Service>(id: Identifier<Service>): Binder<Service> {
    if (this.isBound(id)) throw new Error(`${id.description} is already bound`);
    return this.rebind(id);
  }

  /** Replaces a binding and forgets its value. Services that already hold the old value keep it. */
  rebind<Service>(id: Identifier<Service>): Binder<Service> {
    const use = (make: () => Service) => {
      this.values.delete(id);
      this.makers.set(id, make);
    };
    return {
      to: (serviceClass) =>
        use(() => new serviceClass(...argumentsOf(serviceClass).map((argument) => this.get(argument) as never))),
      toConstant: (value) => use(() => value),
      toComputed: (compute) => use(() => compute(this)),
    };
  }

  isBound(id: Identifier): boolean {
    return this.makers.has(id);
  }

  get<Service>(id: Identifier<Service>): Service {
    if (!this.values.has(id)) this.values.set(id, this.make(id));
    return this.values.get(id) as Service;
  }

  /** Drops every binding and value, so that one process can start the application more than once. */
  unbindAll(): void {
    this.makers.clear();
    this.values.clear();
  }

  private make(id: Identifier): unknown {
    const make = this.makers.get(id);
    if (!make) throw new Error(`Nothing is bound to ${this.pathTo(id)}`);
    if (this.underConstruction.includes(id)) throw new Error(`Circular dependency: ${this.pathTo(id)}`);
    this.underConstruction.push(id);
    try {
      return make();
    } finally {
      this.underConstruction.pop();
    }
  }

  private pathTo(id: Identifier): string {
    return [...this.underConstruction, id].map((step) => step.description).join(' -> ');
  }
}
