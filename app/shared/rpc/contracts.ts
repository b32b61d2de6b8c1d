import * as z from 'zod/mini';
import { type DocumentSettingsDto, DocumentSettingsDtoSchema } from '../records/documentSettings';
import { createExternalWindowSchema } from '../records/windows';

export type ProcedureKind = 'query' | 'mutation' | 'subscription';

export interface Procedure<Kind extends ProcedureKind = ProcedureKind, Input = unknown, Output = unknown> {
  kind: Kind;
  input: z.core.$ZodType<Input>;
  /** Never set: it carries the type of the answer, or of a subscription's values. */
  output?: Output;
}

/** A tree of procedures. The host implements it, and the page's client mirrors it. */
export interface Contract {
  [name: string]: Procedure | Contract;
}

export function isProcedure(node: Procedure | Contract): node is Procedure {
  return typeof node.kind === 'string';
}

const procedure =
  <Kind extends ProcedureKind>(kind: Kind) =>
  <Output = void>() =>
  <Input>(input: z.core.$ZodType<Input>): Procedure<Kind, Input, Output> => ({ kind, input });
const query = procedure('query');
const mutation = procedure('mutation');
const subscription = procedure('subscription');

export interface ServiceNavigationState {
  canGoBack: boolean;
  isLoading: boolean;
}

export interface NavigationState extends ServiceNavigationState {
  canGoForward: boolean;
  url: string;
}

const nothing = z.void();
const service = z.object({ name: z.string() });

const applicationContract = {
  documentSettings: {
    request: query<DocumentSettingsDto>()(nothing),
    submit: mutation<{ success: true }>()(DocumentSettingsDtoSchema),
    onRequest: subscription()(nothing),
  },
  superApp: {
    invokeHistoryGoBack: mutation()(service),
    invokeReload: mutation()(service),
    getNavigationState: query<ServiceNavigationState | undefined>()(service),
    onNavigationStateChanged: subscription<ServiceNavigationState>()(service),
  },
  windowManagement: {
    createExternalWindow: query()(createExternalWindowSchema),
    createDocumentWindow: query()(createExternalWindowSchema),
  },
} satisfies Contract;

const externalWindowContract = {
  invokeHistoryGoBack: mutation()(nothing),
  invokeHistoryGoForward: mutation()(nothing),
  invokeReload: mutation()(nothing),
  getNavigationState: mutation<NavigationState>()(nothing),
  onNavigationStateChanged: subscription<NavigationState>()(nothing),
} satisfies Contract;

export const contracts = { default: applicationContract, 'external-window': externalWindowContract };
