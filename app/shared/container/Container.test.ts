import { expect, test } from 'vitest';
import { Container, createLazyInject, identifier, inject, injectable } from '.';

const FIRST = identifier<object>('First');
const SECOND = identifier<object>('Second');
const OWNER = identifier<object>('Owner');

test('builds arguments from left to right, each once, and only when asked', () => {
  const built: string[] = [];
  @injectable()
  class Owner {
    constructor(
      @inject(FIRST) readonly first: object,
      @inject(SECOND) readonly second: object,
    ) {
      built.push('owner');
    }
  }
  @injectable()
  class Heir extends Owner {}
  const container = new Container();
  container.bind(OWNER).to(Heir);
  container.bind(SECOND).toComputed((from) => ({ first: from.get(FIRST), order: built.push('second') }));
  container.bind(FIRST).toComputed(() => ({ order: built.push('first') }));
  expect(built).toEqual([]);

  const owner = container.get(OWNER) as Owner;

  expect(container.get(identifier('Owner'))).toBe(owner);
  expect(owner.first).toBe(container.get(FIRST));
  expect(built).toEqual(['first', 'second', 'owner']);
});

test('lazy properties, static ones too, survive construction and break a circle', () => {
  const container = new Container();
  const lazyInject = createLazyInject(container);
  @injectable()
  class Service {
    @lazyInject(SECOND) static mediator: object;
    @lazyInject(SECOND) readonly mediator!: object;
  }
  container.bind(FIRST).to(Service);
  container.bind(SECOND).toComputed((from) => ({ service: from.get(FIRST) }));

  const service = container.get(FIRST) as Service;

  expect(service.mediator).toEqual({ service });
  expect(Service.mediator).toBe(service.mediator);
});

test('names the way to a missing binding or a circle, and works again afterwards', () => {
  const container = new Container();
  container.bind(OWNER).toComputed((from) => from.get(FIRST));
  expect(() => container.get(OWNER)).toThrow('Nothing is bound to Owner -> First');
  container.bind(FIRST).toComputed((from) => from.get(OWNER));
  expect(() => container.get(OWNER)).toThrow('Circular dependency: Owner -> First -> Owner');
  container.rebind(FIRST).toConstant({ isThere: true });
  expect(container.get(OWNER)).toEqual({ isThere: true });
});

test('refuses a class with an argument that names no service', () => {
  @injectable()
  class Forgetful {
    constructor(
      @inject(FIRST) readonly first: object,
      readonly second: object,
    ) {}
  }
  const container = new Container();
  container.bind(OWNER).to(Forgetful);
  expect(() => container.get(OWNER)).toThrow('Argument 1 of Forgetful');
});
