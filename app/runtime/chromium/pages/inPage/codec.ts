/**
 * Turns a value into text and back. `pack` walks the value and replaces what JSON cannot hold by
 * an object with its kind under `TAG`; `unpack` walks the parsed text and lets the reviver of that
 * kind rebuild it, innermost content first. A new kind therefore needs both a branch in `pack` and
 * an entry in `revivers`.
 */
export interface Codec {
  encode(value: unknown): string;
  decode(text: string): unknown;
}

/** JSON that also carries what JSON loses. Runs in the host and, as source, in pages: it uses nothing around it. */
export function createCodec(): Codec {
  const { parse, stringify } = JSON;
  const TAG = '\u0001';
  // `Object.fromEntries` defines keys instead of assigning them, so `__proto__` becomes an
  // ordinary member and leaves the prototype alone.
  const mapValues = (record: object, change: (value: unknown) => unknown) =>
    Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]));
  const tagged = (kind: string, content?: unknown) => ({ [TAG]: kind, content });

  function packBytes(bytes: Uint8Array): string {
    let text = '';
    // A call takes a limited number of arguments, hence the pieces: 20,000 bytes make three, the
    // last of 3616.
    for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192));
    return btoa(text);
  }

  function pack(value: unknown): unknown {
    if (value === null || typeof value === 'string' || typeof value === 'boolean') return value;
    if (typeof value === 'number') return Number.isFinite(value) ? value : tagged('number', String(value));
    if (typeof value === 'bigint') return tagged('bigint', String(value));
    // Functions and symbols end here too and arrive as `undefined`.
    if (typeof value !== 'object') return tagged('undefined');
    // `Array.from` also visits the holes of a sparse array, which `map` would skip.
    if (Array.isArray(value)) return Array.from(value, pack);
    // The time is packed in its turn, because that of an invalid date is `NaN`.
    if (value instanceof Date) return tagged('date', pack(value.getTime()));
    if (value instanceof Error) return tagged('error', { name: value.name, message: value.message });
    if (value instanceof Map) return tagged('map', pack([...value]));
    if (value instanceof Set) return tagged('set', pack([...value]));
    if (value instanceof Uint8Array) return tagged('bytes', packBytes(value));
    // A record that has a member named like the tag travels as a list of entries, or `unpack`
    // would take it for a tagged value.
    return TAG in value ? tagged('record', pack(Object.entries(value))) : mapValues(value, pack);
  }

  const revivers: Record<string, (content: never) => unknown> = {
    undefined: () => undefined,
    number: Number,
    bigint: BigInt,
    date: (time: number) => new Date(time),
    error: ({ name, message }: Error) =>
      Object.defineProperty(new Error(message), 'name', { value: name, writable: true }),
    map: (entries: [unknown, unknown][]) => new Map(entries),
    set: (items: unknown[]) => new Set(items),
    bytes: (text: string) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)),
    record: (entries: [string, unknown][]) => Object.fromEntries(entries),
  };

  function unpack(value: unknown): unknown {
    if (value === null || typeof value !== 'object') return value;
    if (Array.isArray(value)) return value.map(unpack);
    if (!(TAG in value)) return mapValues(value, unpack);
    const { [TAG]: kind, content } = value as ReturnType<typeof tagged>;
    return revivers[kind]?.(unpack(content) as never);
  }

  return { encode: (value) => stringify(pack(value)), decode: (text) => unpack(parse(text)) };
}
