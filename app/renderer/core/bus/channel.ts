import type Backbone from 'backbone';
import { createEvents } from './createEvents';
import type { Channels } from './raised';
import type { TypedEmitter } from './TypedEmitter';

export type ChannelName = keyof Channels;

/** A function that is called with what the asker gives, or the answer itself. */
type Answerer = Backbone.EventHandler | object | string | number | boolean;

export type RequestName<Declared> = {
  [Name in keyof Declared]: Declared[Name] extends (...args: never[]) => unknown ? Name : never;
}[keyof Declared] &
  string;
export type Answering<Declared, Name> = Name extends keyof Declared
  ? Extract<Declared[Name], (...args: never[]) => unknown>
  : never;

export interface Channel<Declared> extends TypedEmitter<Declared> {
  /** A name has one answerer: a later reply replaces the earlier one. What is no function is itself the answer. */
  reply<Name extends RequestName<Declared>>(
    name: Name,
    handler: Answering<Declared, Name> | ReturnType<Answering<Declared, Name>>,
    context?: unknown,
  ): void;
  /** With a handler, only while that one still answers: a leaving view must not silence its successor. */
  stopReplying(name: RequestName<Declared>, handler?: Answerer): void;
  /** The answer, at once; nothing when nobody answers. */
  request<Name extends RequestName<Declared>>(
    name: Name,
    ...args: Parameters<Answering<Declared, Name>>
  ): ReturnType<Answering<Declared, Name>> | undefined;
}

const channels = new Map<ChannelName, object>();

/** The same name always gives the same channel. */
export function channel<Name extends ChannelName>(name: Name): Channel<Channels[Name]> {
  const found = channels.get(name) ?? createChannel();
  channels.set(name, found);
  return found as Channel<Channels[Name]>;
}

function createChannel(): object {
  const replies = new Map<string, { handler: Answerer; context: unknown }>();
  return Object.assign(createEvents(), {
    reply(name: string, handler: Answerer, context?: unknown) {
      replies.set(name, { handler, context });
    },
    stopReplying(name: string, handler?: Answerer) {
      if (!handler || replies.get(name)?.handler === handler) replies.delete(name);
    },
    request(name: string, ...args: unknown[]) {
      const { handler, context } = replies.get(name) ?? {};
      return typeof handler === 'function' ? Reflect.apply(handler, context, args) : handler;
    },
  });
}
