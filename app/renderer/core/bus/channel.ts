import type Backbone from 'backbone';
import { createEvents } from './createEvents';

export type ChannelName =
  | 'app-channel'
  | 'chats-channel'
  | 'socket-channel'
  | 'conference-channel'
  | 'calls-channel'
  | 'call-radio'
  | 'search-channel'
  | 'localization-channel'
  | 'group-media'
  | 'dragAndDrop-channel'
  | 'sw-channel';

type Answerer = Backbone.EventHandler | object | string | number | boolean;

export interface Channel extends Backbone.Events {
  /** A name has one answerer: a later reply replaces the earlier one. What is no function is itself the answer. */
  reply(name: string, handler: Answerer, context?: unknown): void;
  /** With a handler, only while that one still answers: a leaving view must not silence its successor. */
  stopReplying(name: string, handler?: Answerer): void;
  /** The answer, at once; nothing when nobody answers. */
  request<Answer = unknown>(name: string, ...args: unknown[]): Answer | undefined;
}

const channels = new Map<ChannelName, Channel>();

/** The same name always gives the same channel. */
export function channel(name: ChannelName): Channel {
  const found = channels.get(name) ?? createChannel();
  channels.set(name, found);
  return found;
}

function createChannel(): Channel {
  const replies = new Map<string, { handler: Answerer; context: unknown }>();
  const requests: Omit<Channel, keyof Backbone.Events> = {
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
