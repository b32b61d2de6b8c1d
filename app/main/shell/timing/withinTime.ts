/** The outcome of `work`, or a failure with `message` once the limit has passed. */
export function withinTime<Value>(work: Promise<Value>, limitMs: number, message: string): Promise<Value> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), limitMs);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
