import type Backbone from 'backbone';

/** Known to the compiler only: it tells what an emitter raises. */
declare const RAISED: unique symbol;

export type EventName<Raised> = {
  [Name in keyof Raised]: Raised[Name] extends unknown[] ? Name : never;
}[keyof Raised] &
  string;

/** The framework takes several names at once, with blanks between them. */
type EachOf<Names extends string> = Names extends `${infer First} ${infer Others}` ? First | EachOf<Others> : Names;

/** The names as they were given if the emitter raises them all, else those that it does raise. */
export type Known<Raised, Names extends string> = EachOf<Names> extends EventName<Raised> ? Names : EventName<Raised>;

export type Payload<Raised, Name> = Name extends keyof Raised ? Extract<Raised[Name], unknown[]> : never;

type At<List, Place extends string> = List extends unknown
  ? Place extends keyof List
    ? List[Place]
    : undefined
  : never;

/** A handler of several events gets nothing where one of them carries less. */
type Shared<List> = [At<List, '0'>, At<List, '1'>, At<List, '2'>];

type PayloadOf<Raised, Names extends string> = Names extends `${string} ${string}`
  ? Shared<Payload<Raised, EachOf<Names>>>
  : Payload<Raised, Names>;

export type Handler<Raised, Names extends string> = (...payload: PayloadOf<Raised, Names>) => unknown;

export type Handlers<Raised> = { [Name in EventName<Raised>]?: Handler<Raised, Name> };

/** An emitter whose events are declared. At run time it is the framework's own. */
export interface TypedEmitter<Raised> {
  readonly [RAISED]: Raised;
  on<Names extends string>(names: Known<Raised, Names>, handler: Handler<Raised, Names>, context?: unknown): this;
  on(handlers: Handlers<Raised>, context?: unknown): this;
  on(every: 'all', handler: (name: string, ...payload: unknown[]) => unknown): this;
  once<Names extends string>(names: Known<Raised, Names>, handler: Handler<Raised, Names>, context?: unknown): this;
  off<Names extends string>(
    names?: Known<Raised, Names> | null,
    handler?: Handler<Raised, Names> | null,
    context?: unknown,
  ): this;
  trigger<Name extends EventName<Raised>>(name: Name, ...payload: Payload<Raised, Name>): this;
}

/** Models, collections and views: the framework raises their events. */
export type PlainEmitter = object & { readonly [RAISED]?: never };

/** Takes the place of the framework's own declaration, which accepts any name and any handler. */
interface Listen<Self> {
  (source: PlainEmitter | undefined, names: string, handler: Backbone.EventHandler): Self;
  (source: PlainEmitter | undefined, handlers: Backbone.EventMap): Self;
  <Raised, Names extends string>(
    source: TypedEmitter<Raised>,
    names: Known<Raised, Names>,
    handler: Handler<Raised, Names>,
  ): Self;
  <Raised>(source: TypedEmitter<Raised>, handlers: Handlers<Raised>): Self;
}

declare module 'backbone' {
  interface Events {
    listenTo: Listen<this>;
    listenToOnce: Listen<this>;
  }
  interface Model<T, S, E> {
    listenTo: Listen<this>;
    listenToOnce: Listen<this>;
  }
  interface Collection<TModel> {
    listenTo: Listen<this>;
    listenToOnce: Listen<this>;
  }
  interface View<TModel, TElement> {
    listenTo: Listen<this>;
    listenToOnce: Listen<this>;
  }
}
