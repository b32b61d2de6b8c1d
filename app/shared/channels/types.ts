import type { core } from 'zod/mini';
import type { Mode } from './declare';
import type { messagesToHost } from './messagesToHost';
import type { messagesToPage } from './messagesToPage';

type ToHost = typeof messagesToHost;
type ToPage = typeof messagesToPage;

type Values<Schemas> = { -readonly [Position in keyof Schemas]: core.output<Schemas[Position]> };

/** Arguments at the end that may be undefined may be left out. */
type OptionalTail<Args> = Args extends [...infer Head, infer Last]
  ? undefined extends Last
    ? Args | OptionalTail<Head>
    : Args
  : Args;

export type HostChannel<Kind extends Mode = Mode> = {
  [Channel in keyof ToHost]: ToHost[Channel]['mode'] extends Kind ? Channel : never;
}[keyof ToHost];
export type PageChannel = keyof ToPage;

/** What the host's handler of a channel receives, and what it answers. */
export type HostArgs<Channel extends keyof ToHost> = Extract<Values<ToHost[Channel]['args']>, unknown[]>;
export type HostAnswer<Channel extends keyof ToHost> = NonNullable<ToHost[Channel]['answer']>['value'];
/** What a page passes to a channel of the host. */
export type SentArgs<Channel extends keyof ToHost> = Extract<OptionalTail<HostArgs<Channel>>, unknown[]>;
/** What a page's listener receives. */
export type PageArgs<Channel extends PageChannel> = Extract<Values<ToPage[Channel]['args']>, unknown[]>;
