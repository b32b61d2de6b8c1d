/*
 * Wraps one session bus connection, so that callers make calls, hear signals and serve objects
 * with plain tuples of a signature and its values. A connection comes only from connect, which
 * tries it with a first call before handing it out. Each call races a shared promise that is
 * rejected on a connection error or on close, and a time limit on top. Several served objects and
 * signal listeners can sit side by side on the same connection.
 */
import type * as DBus from '@jellybrick/dbus-next';
import type { Off } from '../../api';
import { deferred, ignore, messageOf, withinTime } from '../../common/promises';

const ANSWER_LIMIT_MS = 10_000;

export interface Endpoint {
  destination: string;
  path: string;
  interface: string;
}

/** A signature and the values that it describes. */
export type Typed = [signature: string, ...values: unknown[]];
export type Methods = Record<string, (...args: never[]) => Typed | undefined>;

export const BUS_ITSELF: Endpoint = {
  destination: 'org.freedesktop.DBus',
  path: '/org/freedesktop/DBus',
  interface: 'org.freedesktop.DBus',
};

/** One connection to the session bus, on which every call ends: the library's own wait for ever without a bus. */
export class Bus {
  private readonly broken = deferred<never>();

  private constructor(
    private readonly library: typeof DBus,
    private readonly connection: DBus.MessageBus,
  ) {
    // A promise settles once, so the first error ends the connection for good: calls under way and
    // later ones are rejected with it.
    (connection as NodeJS.EventEmitter).on('error', this.broken.reject);
  }

  static async connect(busAddress = process.env.DBUS_SESSION_BUS_ADDRESS): Promise<Bus> {
    let bus: Bus | undefined;
    try {
      const library = await import('@jellybrick/dbus-next');
      bus = new Bus(library, library.sessionBus({ busAddress }));
      // A call that the bus itself answers shows that the connection works. If it fails, the
      // half-made connection is closed below.
      await bus.call(BUS_ITSELF, 'GetId');
      return bus;
    } catch (error) {
      bus?.close();
      throw new Error(`The desktop's session bus cannot be reached (${messageOf(error)})`);
    }
  }

  get name(): string {
    return this.connection.name ?? '';
  }

  variant(signature: string, value: unknown): DBus.Variant {
    return new this.library.Variant(signature, value);
  }

  /**
   * A call with ['s', 'x'] has the signature 's' and the body ['x']. Left out, the tuple means no
   * arguments, and an answer without a body gives an empty list.
   */
  async call(to: Endpoint, member: string, [signature, ...body]: Typed = ['']): Promise<unknown[]> {
    const answer = this.connection.call(new this.library.Message({ ...to, member, signature, body }));
    const settled = Promise.race([answer, this.broken.promise]);
    return (await withinTime(settled, ANSWER_LIMIT_MS, `${to.destination} does not answer`))?.body ?? [];
  }

  async onSignal(name: string, member: string, listener: (body: unknown[], path: string) => void): Promise<Off> {
    const rule: Typed = ['s', `type='signal',interface='${name}',member='${member}'`];
    const hear = (message: DBus.Message) => {
      // The connection emits the messages of all its match rules, and calls too, so each listener
      // has to pick out its own.
      if (message.interface === name && message.member === member) listener(message.body, message.path);
    };
    // Comes before the listener is attached: if the bus refuses the rule, nothing stays behind.
    await this.call(BUS_ITSELF, 'AddMatch', rule);
    this.connection.on('message', hear);
    return () => {
      this.connection.off('message', hear);
      this.call(BUS_ITSELF, 'RemoveMatch', rule).catch(ignore);
    };
  }

  signal(path: string, name: string, member: string, [signature, ...body]: Typed = ['']): void {
    this.connection.send(this.library.Message.newSignal(path, name, member, signature, body));
  }

  /** Answers the methods, and the reading of the properties, of an object of our own. */
  serve(path: string, methods: Methods, properties: () => Record<string, DBus.Variant> = () => ({})): void {
    const all: Methods = {
      GetAll: () => ['a{sv}', properties()],
      // An unknown property gives undefined, which below counts as not answered.
      Get: (_: string, name: string) => (Object.hasOwn(properties(), name) ? ['v', properties()[name]] : undefined),
      ...methods,
    };
    this.connection.addMethodHandler((message) => {
      // Looking only at own keys keeps a member such as toString from reaching the object's
      // prototype. The interface isn't compared, so member names must be unique within a path.
      const isOurs = message.path === path && Object.hasOwn(all, message.member);
      const answer = isOurs ? all[message.member]?.(...(message.body as never[])) : undefined;
      // False leaves the message to the handlers of other paths on this connection.
      if (!answer) return false;
      const [signature, ...body] = answer;
      this.connection.send(this.library.Message.newMethodReturn(message, signature, body));
      return true;
    });
  }

  close(): void {
    // Ends the calls still under way at once, instead of at their time limit.
    this.broken.reject(new Error('closed'));
    this.connection.disconnect();
  }
}
