export interface Deferred<Value> {
  promise: Promise<Value>;
  resolve(value: Value): void;
  reject(error: unknown): void;
}

/** Its failure is no unhandled rejection: nobody may have asked yet. */
export function deferred<Value = void>(): Deferred<Value> {
  const parts = {} as Deferred<Value>;
  parts.promise = new Promise((resolve, reject) => Object.assign(parts, { resolve, reject }));
  parts.promise.catch(ignore);
  return parts;
}

export function withinTime<Value>(work: Promise<Value>, timeoutMs: number, failure: string): Promise<Value> {
  let timer: NodeJS.Timeout;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(failure)), timeoutMs);
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}

/** For commands to something that may be gone by the time they arrive. */
export function ignore(): undefined {}

export function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
