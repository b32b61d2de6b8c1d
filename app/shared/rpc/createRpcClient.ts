import { type Contract, isProcedure, type Procedure } from './contracts';
import { RpcError, type RpcFailure, type RpcLink } from './protocol';

interface SubscriptionHandlers<Value> {
  onData?(value: Value): void;
  /** The subscription has ended when this is called. */
  onError?(error: RpcError): void;
}

export type RpcClient<Node> =
  Node extends Procedure<infer Kind, infer Input, infer Output>
    ? {
        query: { query(input: Input): Promise<Output> };
        mutation: { mutate(input: Input): Promise<Output> };
        subscription: { subscribe(input: Input, handlers: SubscriptionHandlers<Output>): { unsubscribe(): void } };
      }[Kind]
    : { [Name in keyof Node]: RpcClient<Node[Name]> };

const toError = ({ code, message }: RpcFailure) => new RpcError(code, message);

function mirrorProcedure({ kind }: Procedure, path: string, link: RpcLink): object {
  if (kind === 'subscription') {
    return {
      subscribe: (input: unknown, { onData, onError }: SubscriptionHandlers<unknown>) => ({
        unsubscribe: link.subscribe(path, input, ({ data, error }) =>
          error ? onError?.(toError(error)) : onData?.(data),
        ),
      }),
    };
  }
  const call = async (input: unknown) => {
    const { data, error } = await link.call(kind, path, input);
    if (error) throw toError(error);
    return data;
  };
  return kind === 'query' ? { query: call } : { mutate: call };
}

function mirror(node: Contract | Procedure, path: string[], link: RpcLink): object {
  if (isProcedure(node)) return mirrorProcedure(node, path.join('.'), link);
  return Object.fromEntries(Object.entries(node).map(([name, child]) => [name, mirror(child, [...path, name], link)]));
}

export function createRpcClient<Tree extends Contract>(contract: Tree, link: RpcLink): RpcClient<Tree> {
  return mirror(contract, [], link) as RpcClient<Tree>;
}
