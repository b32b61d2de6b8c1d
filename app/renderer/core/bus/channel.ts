import type Backbone from 'backbone';
import { createEvents } from './createEvents';
import type { Channels } from './raised';
import type { TypedEmitter } from './TypedEmitter';

export type ChannelName = keyof Channels;

/** A function that is called with what the asker gives, or the answer itself. */
type Answerer = Backbone.EventHandler | object | string | number | boolean;

type RequestName<Declared> = {
  [Name in keyof Declared]: Declared[Name] extends (...args: never[]) => unknown ? Name : never;
}[keyof Declared] &
  string;
type Answering<Declared, Name> = Name extends keyof Declared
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

/** Of these not all is declared yet. */
type Undeclared = 'chats-channel';

interface UndeclaredChannel extends Backbone.Events {
  reply(name: string, handler: Answerer, context?: unknown): void;
  stopReplying(name: string, handler?: Answerer): void;
  request<Answer = unknown>(name: string, ...args: unknown[]): Answer | undefined;
}

type ChannelOf<Name extends ChannelName> = Name extends Undeclared ? UndeclaredChannel : Channel<Channels[Name]>;

const channels = new Map<ChannelName, UndeclaredChannel>();

/** The same name always gives the same channel. */
export function channel<Name extends ChannelName>(name: Name): ChannelOf<Name> {
  const found = channels.get(name) ?? createChannel();
  channels.set(name, found);
  return found as unknown as ChannelOf<Name>;
}

function createChannel(): UndeclaredChannel {
  const replies = new Map<string, { handler: Answerer; context: unknown }>();
  const requests: Omit<UndeclaredChannel, keyof Backbone.Events> = {
    reply(name, handler, context) {
      replies.set(name, { handler, context });
    },
    stopReplying(name, handler) {
      if (!handler || replies.get(name)?.handler === handler) replies.delete(name);
    },
    request<Answer>(name: string, ...args: unknown[]) {
      const { handler, context } = replies.get(name) ?? {};
      return (typeof handler === 'function' ? Reflect.apply(handler, context, args) : handler) as Answer | undefined;
    },
  };
  return Object.assign(createEvents(), requests);
}
