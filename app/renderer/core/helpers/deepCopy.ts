/** Copies lists and plain records at every depth. Anything else, such as a picked file or a model, is shared. */
export function deepCopy<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(deepCopy) as Value;
  const isPlain = typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
  if (!isPlain) return value;
  const copy = { ...value };
  for (const key of Object.keys(copy) as (keyof Value)[]) copy[key] = deepCopy(copy[key]);
  return copy;
}
