import { CODE } from '../codes';

export interface Answer {
  status: number;
  /** A text is sent as it is, anything else as JSON. */
  body: unknown;
  contentType?: string;
}

export function ok(data: object = {}): Answer {
  return { status: 200, body: { code: CODE.success, data, time: Date.now() } };
}

/** The facts under "/api/system" come without the envelope. */
export function bare(body: object): Answer {
  return { status: 200, body };
}

/** How password sign-in and refresh say no: status 200, the reason in the envelope. */
export function refusedInEnvelope(code: number): Answer {
  return { status: 200, body: { code, data: {}, time: Date.now() } };
}

/** How everything else says no. Thrown, so that a route reads as its good path. */
export class Refusal extends Error implements Answer {
  readonly body: { errCode: number; message: string };

  constructor(
    readonly status: number,
    errCode: number,
    message: string,
  ) {
    super(message);
    this.body = { errCode, message };
  }
}

export function found<Value>(value: Value | undefined, what: string): Value {
  if (value === undefined) throw new Refusal(404, CODE.notFound, `${what} not found`);
  return value;
}
