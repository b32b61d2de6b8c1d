type Definition<Services, Value> = (container: ServiceContainer<Services>) => Value;

export interface RegistrationSet<Services> {
  register(container: ServiceContainer<Services>): void;
}

/** Services by key. A stored function is a definition: it runs on first use, and its result is shared from then on. */
export class ServiceContainer<Services> {
  private readonly entries = new Map<keyof Services, unknown>();
  private readonly instances = new Map<keyof Services, unknown>();
  private readonly factories = new WeakSet<object>();
  private readonly protectedFunctions = new WeakSet<object>();
  private readonly firstUseListeners = new Map<PropertyKey, ((service: never) => void)[]>();

  get<Key extends keyof Services>(key: Key): Services[Key] {
    const service = this.resolve(key);
    for (const listener of this.firstUseListeners.get(key)?.splice(0) ?? []) listener(service as never);
    return service;
  }

  /** Hears of a service without making it. The key may be one that a higher floor declares and registers later. */
  onFirstUse<Service>(key: string, listener: (service: Service) => void): void {
    const made = this.instances.get(key as keyof Services);
    if (made) listener(made as Service);
    else this.firstUseListeners.set(key, [...(this.firstUseListeners.get(key) ?? []), listener]);
  }

  private resolve<Key extends keyof Services>(key: Key): Services[Key] {
    if (this.instances.has(key)) return this.instances.get(key) as Services[Key];
    if (!this.entries.has(key)) throw new Error(`Identifier "${String(key)}" is not defined.`);

    const entry = this.entries.get(key);
    if (typeof entry !== 'function' || this.protectedFunctions.has(entry)) return entry as Services[Key];

    const service = entry(this);
    if (!this.factories.has(entry)) this.instances.set(key, service);
    return service;
  }

  has(key: keyof Services): boolean {
    return this.entries.has(key);
  }

  set<Key extends keyof Services>(key: Key, entry: Services[Key] | Definition<Services, Services[Key]>): void {
    this.instances.delete(key);
    this.entries.set(key, entry);
  }

  /** Marks a definition to run at every `get`. */
  factory<Value>(definition: Definition<Services, Value>): Definition<Services, Value> {
    this.factories.add(definition);
    return definition;
  }

  /** Marks a function as a plain value: `get` returns it instead of calling it. */
  protect<Value extends (...args: never[]) => unknown>(value: Value): Value {
    this.protectedFunctions.add(value);
    return value;
  }

  register(set: RegistrationSet<Services>): void {
    set.register(this);
  }
}
