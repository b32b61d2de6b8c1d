/*
 * Gives an application page its end of the channel to the host, and hands it what the host sends
 * back. Outgoing calls are encoded, numbered and posted through a binding; messages, answers and
 * window states come in through one function on `window`, which checks the key and passes them to
 * listeners, waiting promises or watchers. `count` and `unconfirmed` tie the two directions
 * together: a posted text stays in the list until the host reports having heard it or a
 * synchronous call has carried it along.
 */
import type { PageRuntime, PageWindowState } from '../../../api/page';
import type { Codec } from './codec';

export interface BridgeSettings {
  origin: string;
  /** Known only to the host and to this closure; it says which page is speaking. */
  key: string;
  binding: string;
  inbox: string;
  syncUrl: string;
  platform: string;
  arch: string;
}

/**
 * Having a member `error` at all makes it a failure: `resultOf` tests for the member, not for its
 * value.
 */
export type Outcome = { value: unknown } | { error: string };

/** `count` numbers the messages of one document; a synchronous one brings along those not known to have arrived. */
export type FromPage = [
  mode: 'send' | 'invoke' | 'sendSync' | 'window',
  documentId: string,
  count: number,
  channel: string,
  args: unknown[],
  unconfirmed?: string[],
];

export type ToPage =
  | [kind: 'message', channel: string, args: unknown[]]
  | [kind: 'answer', request: string, outcome: Outcome]
  | [kind: 'heard', documentId: string, count: number]
  | [kind: 'window', state: PageWindowState];

/** Runs, as source, first in every frame; only an application page's top frame gets anything from it. */
export function openBridgeEnd(settings: BridgeSettings, codec: Codec): PageRuntime | undefined {
  const globals = window as unknown as Record<string, unknown>;
  const post = globals[settings.binding] as (text: string) => void;
  // Comes before the check below, so that a frame that gets no runtime loses the binding as well.
  delete globals[settings.binding];
  if (window !== window.top || location.origin !== settings.origin) return undefined;

  // The page may replace any of these later, and would then see the key.
  const { apply } = Reflect;
  // The browser's own class, not the one that `resendAfterTrust` has put over it.
  const Request: typeof XMLHttpRequest = Object.getPrototypeOf(XMLHttpRequest);
  const { open, send } = Request.prototype;

  // Part of each request's name, so an answer meant for an earlier document matches nothing here,
  // even if the numbers agree.
  const documentId = crypto.randomUUID();
  const listeners = new Map<string, Set<(...args: unknown[]) => void>>();
  const watchers = new Set<(state: PageWindowState) => void>();
  const waiting = new Map<string, (outcome: Outcome) => void>();
  let count = 0;
  /** The latest messages, as they were posted; the last has the number `count`. */
  let unconfirmed: string[] = [];

  // The number is raised only after the post. If encoding throws, `count` and `unconfirmed` stay
  // as they were and the numbers have no gap.
  function say(mode: FromPage[0], channel: string, args: unknown[] = []): void {
    const text = codec.encode([mode, documentId, count + 1, channel, args]);
    post(settings.key + text);
    unconfirmed.push(text);
    count++;
  }

  function resultOf(outcome: Outcome): unknown {
    if ('error' in outcome) throw new Error(outcome.error);
    return outcome.value;
  }

  function callEach<Args extends unknown[]>(callbacks: Iterable<(...args: Args) => void>, ...args: Args): void {
    // Goes through a copy, so a callback that adds or removes others does not change this round.
    for (const callback of [...callbacks]) {
      try {
        callback(...args);
      } catch (error) {
        reportError(error);
      }
    }
  }

  function keep<Item>(set: Set<Item>, item: Item): () => void {
    set.add(item);
    return () => void set.delete(item);
  }

  function freeze(value: unknown): void {
    // An object is frozen before its members are visited, so one that refers back to itself ends
    // the descent here.
    if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return;
    for (const member of Object.values(Object.freeze(value))) freeze(member);
  }

  // Defined without flags, the property can be neither replaced nor deleted, so the page cannot
  // put a function of its own here and be handed the key.
  Object.defineProperty(window, settings.inbox, {
    value(key: string, text: string) {
      if (key !== settings.key) return;
      const message = codec.decode(text) as ToPage;
      if (message[0] === 'message') callEach(listeners.get(message[1]) ?? [], ...message[2]);
      else if (message[0] === 'window') callEach(watchers, message[1]);
      else if (message[0] === 'heard') {
        // With `count` 5 and the texts 3, 4 and 5 in the list, hearing 4 removes 3 - (5 - 4) = 2
        // and leaves 5. If a synchronous call has emptied the list meanwhile, the number is zero
        // or negative and nothing is removed.
        if (message[1] === documentId) unconfirmed.splice(0, unconfirmed.length - (count - message[2]));
      } else {
        waiting.get(message[1])?.(message[2]);
        waiting.delete(message[1]);
      }
    },
  });

  return {
    platform: settings.platform,
    arch: settings.arch,
    send: (channel, ...args) => say('send', channel, args),
    invoke: (channel, ...args) =>
      new Promise<Outcome>((resolve) => {
        say('invoke', channel, args);
        // Must follow `say`, which has raised `count` to the number this message carries: the
        // third message waits under `documentId/3`.
        waiting.set(`${documentId}/${count}`, resolve);
      }).then(resultOf),
    sendSync(channel, ...args) {
      const request = new Request();
      // Takes no number of its own. `count` is that of the last posted message, so the texts in
      // `unconfirmed` can be numbered backwards from it.
      const body = settings.key + codec.encode(['sendSync', documentId, count, channel, args, unconfirmed]);
      try {
        apply(open, request, ['POST', settings.syncUrl, false]);
        apply(send, request, [body]);
      } catch {
        // Reported below, like a refusal.
      }
      // A request that failed on the way has the status 0 and ends here too. `unconfirmed` is then
      // kept for the next attempt.
      if (request.status !== 200)
        throw Object.assign(new Error('The host cannot be reached'), { name: 'HostUnreachableError' });
      // Comes before `resultOf`, which throws if the host answered with an error.
      unconfirmed = [];
      return resultOf(codec.decode(request.responseText) as Outcome);
    },
    on(channel, listener) {
      const set = listeners.get(channel) ?? new Set();
      listeners.set(channel, set);
      // The new function makes each registration an item of its own: a listener added twice is
      // called twice, and each remover takes away one.
      return keep(set, (...args) => listener(...args));
    },
    expose(name, value) {
      freeze(value);
      Object.defineProperty(window, name, { value, enumerable: true });
    },
    window: {
      watch(listener) {
        say('window', 'watch');
        return keep(watchers, listener);
      },
      minimize: () => say('window', 'minimize'),
      toggleMaximize: () => say('window', 'toggleMaximize'),
      close: () => say('window', 'close'),
      reportMenuShown: () => say('window', 'reportMenuShown'),
      activateMenuItem: (key) => say('window', 'activateMenuItem', [key]),
    },
  };
}
