import * as z from 'zod/mini';

export const RPC_CHANNEL = { DEFAULT: 'default', EXTERNAL_WINDOW: 'external-window' } as const;
export type RpcChannel = (typeof RPC_CHANNEL)[keyof typeof RPC_CHANNEL];

export const RPC_LINK_GLOBAL = 'hostRpcLink';

const name = z.string().check(z.maxLength(256));
const target = { channel: z.enum(RPC_CHANNEL), path: name, input: z.optional(z.unknown()) };

export const rpcCallSchema = z.object({ ...target, kind: z.enum(['query', 'mutation']) });
export type RpcCall = z.infer<typeof rpcCallSchema>;

export const rpcSubscriptionSchema = z.object({ ...target, id: name });
export type RpcSubscription = z.infer<typeof rpcSubscriptionSchema>;

const failureSchema = z.object({
  code: z.enum(['BAD_REQUEST', 'NOT_FOUND', 'PRECONDITION_FAILED', 'TIMEOUT', 'INTERNAL_SERVER_ERROR']),
  message: z.string(),
});
export type RpcFailure = z.infer<typeof failureSchema>;

/** Failures travel as data, so that their code survives the way to the page. */
export interface RpcOutcome {
  data?: unknown;
  error?: RpcFailure;
}

/** One value of a subscription, or the failure that ends it. */
export const rpcNoticeSchema = z.object({ id: name, data: z.optional(z.unknown()), error: z.optional(failureSchema) });

/** The page's end of one router channel, put there by the bridge script. */
export interface RpcLink {
  readonly channel: RpcChannel;
  call(kind: RpcCall['kind'], path: string, input: unknown): Promise<RpcOutcome>;
  /** Answers the way to unsubscribe. */
  subscribe(path: string, input: unknown, onNotice: (outcome: RpcOutcome) => void): () => void;
}

export class RpcError extends Error {
  override readonly name = 'RpcError';

  constructor(
    readonly code: RpcFailure['code'],
    message: string,
  ) {
    super(message);
  }
}
