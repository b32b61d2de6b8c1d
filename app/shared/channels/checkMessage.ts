import * as z from 'zod/mini';
import type { Message, MessageToHost, Mode } from './declare';
import { messagesToHost } from './messagesToHost';
import { messagesToPage } from './messagesToPage';

/** A reason never holds any of the message's content, so it is safe to log. */
type Verdict = { isAccepted: true; args: unknown[] } | { isAccepted: false; reason: string };

const toHost = new Map<string, MessageToHost>(Object.entries(messagesToHost));
const toPage = new Map<string, Message>(Object.entries(messagesToPage));

const refuse = (reason: string): Verdict => ({ isAccepted: false, reason });
const holds = (pages: readonly string[] | undefined, page: string) => pages?.includes(page) ?? false;

/** Arguments and fields that the declaration does not know are dropped. */
function check(message: Message | undefined, page: string, args: readonly unknown[]): Verdict {
  if (!message || !(holds(message.pages, page) || holds(message.bridges, page)))
    return refuse("not on the page's list");
  const results = message.args.map((schema, position) => z.safeParse(schema, args[position]));
  const wrong = results.findIndex((result) => !result.success);
  if (wrong >= 0) return refuse(`argument ${wrong} is not valid`);
  return { isAccepted: true, args: results.map((result) => result.data) };
}

/** The host's check of what arrives from the page with the given file name. Only this one protects. */
export function checkMessageToHost(page: string, mode: Mode, channel: string, args: readonly unknown[]): Verdict {
  const message = toHost.get(channel);
  return check(message?.mode === mode ? message : undefined, page, args);
}

export function checkMessageToPage(page: string, channel: string, args: readonly unknown[]): Verdict {
  return check(toPage.get(channel), page, args);
}

/** Whether a page's own scripts may name the channel to `hostBridge.ipc`. */
export function isListed(page: string, use: Mode | 'listen', channel: string): boolean {
  if (use === 'listen') return holds(toPage.get(channel)?.pages, page);
  const message = toHost.get(channel);
  return message?.mode === use && holds(message.pages, page);
}

export function raisesInPage(channel: string): boolean {
  return toHost.get(channel)?.raises ?? false;
}
