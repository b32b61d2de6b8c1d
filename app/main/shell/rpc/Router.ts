/*
 * Binds the contract of one channel to its implementation and runs procedures by path. The
 * constructor flattens the nested contract into a map, and each run then looks up the path, checks
 * the kind, parses the input and calls the resolver.
 */
import * as z from 'zod/mini';
import type { Off } from '../../../runtime/api';
import {
  type Contract,
  contracts,
  isProcedure,
  type Procedure,
  type ProcedureKind,
  type RpcChannel,
  RpcError,
} from '../../../shared/rpc';

/** A subscription answers the way to end it. */
type Implementation<Node> =
  Node extends Procedure<infer Kind, infer Input, infer Output>
    ? Kind extends 'subscription'
      ? (input: Input, emit: (value: Output) => void) => Off | Promise<Off>
      : (input: Input) => Output | Promise<Output>
    : { [Name in keyof Node]: Implementation<Node[Name]> };

type Resolver = (input: unknown, emit?: (value: unknown) => void) => unknown;

/** The procedures of one channel by their dotted paths. None runs before its input has passed its schema. */
export class Router<Channel extends RpcChannel = RpcChannel> {
  private readonly procedures = new Map<string, Procedure & { resolve: Resolver }>();

  constructor(
    readonly channel: Channel,
    implementation: Implementation<(typeof contracts)[Channel]>,
  ) {
    this.collect(contracts[channel], implementation as object, '');
  }

  async run(kind: ProcedureKind, path: string, input: unknown, emit?: (value: unknown) => void): Promise<unknown> {
    const procedure = this.procedures.get(path);
    // A path that exists under another kind gets the same answer as one that doesn't exist.
    if (procedure?.kind !== kind) throw new RpcError('NOT_FOUND', `There is no ${kind} "${path}"`);
    const parsed = z.safeParse(procedure.input, input);
    if (!parsed.success) {
      // Only the first issue is named. If the input as a whole is wrong, its path is empty and the
      // message names no field.
      const field = parsed.error.issues[0]?.path.join('.');
      throw new RpcError('BAD_REQUEST', `The input of "${path}" is not valid${field ? ` at "${field}"` : ''}`);
    }
    // The resolver receives the parsed data, not the raw input.
    return procedure.resolve(parsed.data, emit);
  }

  private collect(contract: Contract, implementation: object, prefix: string): void {
    for (const [name, node] of Object.entries(contract)) {
      const member = Reflect.get(implementation, name);
      // The function is taken off its implementation object, so inside it `this` is the stored
      // record. A procedure "b" within a group "a" is kept as "a.b".
      if (isProcedure(node)) this.procedures.set(prefix + name, { ...node, resolve: member });
      else this.collect(node, member, `${prefix}${name}.`);
    }
  }
}
