import type { z } from 'zod';
import { checked } from '../http/answers';
import type { ServerState } from '../ServerState';
import type { User } from '../Users';
import type { ClientLine } from './Lines';

export interface EventCall<Payload> {
  state: ServerState;
  me: User;
  payload: Payload;
  /** The socket that sent it; absent when somebody acts without a window. */
  line?: ClientLine;
}

export interface SocketEvent {
  name: string;
  schema: z.ZodType;
  handle(call: EventCall<unknown>): unknown;
}

/** What a logged-in client may send. It runs as one change; a thrown `Refusal` goes back as "socketerror". */
export function onEvent<Payload>(
  name: string,
  schema: z.ZodType<Payload>,
  handle: (call: EventCall<Payload>) => unknown,
): SocketEvent {
  return {
    name,
    schema,
    handle: (call) => call.state.store.change(() => handle({ ...call, payload: checked(schema, call.payload) })),
  };
}
