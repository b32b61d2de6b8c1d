import type { OutgoingHttpHeaders } from 'node:http';
import type { z } from 'zod';
import { CODE } from '../codes';

export interface Answer {
  status: number;
  /**
   * A text, bytes or a readable stream; a function writes to the response after the head, in its own time, and ends or
   * breaks it. Anything else is sent as JSON.
   */
  body?: unknown;
  contentType?: string;
  headers?: OutgoingHttpHeaders;
}

/** The clock that dates the records dates this, too, when it leaves. */
export class Envelope {
  constructor(
    readonly code: number,
    readonly data: object = {},
  ) {}
}

export function ok(data: object = {}): Answer {
  return { status: 200, body: new Envelope(CODE.success, data) };
}

/** The facts under "/api/system" come without the envelope. */
export function bare(body: object): Answer {
  return { status: 200, body };
}

/** A picture that never changes under its address. */
export function drawing(body: string | Buffer, contentType = 'image/svg+xml'): Answer {
  return { status: 200, body, contentType, headers: { 'Cache-Control': 'max-age=3600' } };
}

/** How password sign-in and refresh say no: status 200, the reason in the envelope. */
export function refusedInEnvelope(code: number): Answer {
  return { status: 200, body: new Envelope(code) };
}

/** How everything else says no. Thrown, so that a route reads as its good path and its change is undone. */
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

export function forbidden(message: string): Refusal {
  return new Refusal(403, CODE.forbidden, message);
}

export function invalid(message: string): Refusal {
  return new Refusal(400, CODE.invalidInput, message);
}

export function found<Value>(value: Value | undefined, what: string): Value {
  if (value === undefined) throw new Refusal(404, CODE.notFound, `${what} not found`);
  return value;
}

export function checked<Value>(schema: z.ZodType<Value>, given: unknown): Value {
  const { data, error } = schema.safeParse(given);
  if (error) throw invalid(`Invalid ${error.issues[0]?.path.join('.') || 'input'}`);
  return data as Value;
}
