export interface Deferred<Value> extends Promise<Value> {
  resolve(value: Value | PromiseLike<Value>): void;
  reject(reason?: unknown): void;
}

export function createDeferred<Value = void>(onCreated?: () => void): Deferred<Value> {
  let settlers!: Pick<Deferred<Value>, 'resolve' | 'reject'>;
  const promise = new Promise<Value>((resolve, reject) => {
    settlers = { resolve, reject };
  });
  onCreated?.();
  return Object.assign(promise, settlers);
}
