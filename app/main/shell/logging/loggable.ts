import { container, TYPES } from '../container';

interface LoggableOptions {
  withArguments?: boolean;
  withElapsedTime?: boolean;
  /** Turns the arguments into what may be written, where the log's own mask would not know a secret. */
  maskArguments?(...args: never[]): unknown[];
}

function toJson(value: unknown): string | undefined {
  const seen = new Set<object>();
  return JSON.stringify(value, (_key, member) => {
    if (typeof member === 'bigint') return String(member);
    if (typeof member !== 'object' || member === null) return member;
    if (seen.has(member)) return undefined;
    seen.add(member);
    return member;
  });
}

function decorate(options: LoggableOptions, name: string | symbol, descriptor: PropertyDescriptor): void {
  const method = descriptor.value;
  descriptor.value = function (this: object, ...args: never[]) {
    const startedAt = Date.now();
    const result = method.apply(this, args);
    const elapsedMs = Date.now() - startedAt;
    const shown = options.withArguments ? (options.maskArguments?.(...args) ?? args) : [];
    const parts = [
      `${this.constructor.name}.${String(name)}`,
      shown.map((value, position) => `arg${position}: ${toJson(value)}`).join(', '),
      options.withElapsedTime && `took ${elapsedMs}ms`,
    ];
    container.get(TYPES.Logger).debug(parts.filter(Boolean).join(' '), { withRef: false });
    return result;
  };
}

/** Writes one debug line for each call of the method that returns. Used bare, or called with options. */
export function loggable(options: LoggableOptions): MethodDecorator;
export function loggable(target: object, name: string | symbol, descriptor: PropertyDescriptor): void;
export function loggable(options: object, name?: string | symbol, descriptor?: PropertyDescriptor) {
  if (name && descriptor) return decorate({}, name, descriptor);
  return ((_target, method, described) => decorate(options, method, described)) satisfies MethodDecorator;
}
