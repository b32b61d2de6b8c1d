/** For a field without which a record cannot be shown. Whoever builds the record catches the error. */
export function required<Value>(value: Value | null | undefined, name: string): Value {
  if (!value) throw new Error(`The message has no ${name}`);
  return value;
}
