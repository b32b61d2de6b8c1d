import { z } from 'zod';
import type { Json } from './Client';

/** Input that fits a schema: what it requires, and every field that `known` has a value for. */
export function exampleOf(schema: z.ZodType | undefined, known: Record<string, unknown>): Record<string, unknown> {
  return schema ? valueFor(describe(schema), known) : {};
}

export function fieldNamesOf(schema: z.ZodType | undefined): string[] {
  const { anyOf = [], ...whole }: Json = schema ? describe(schema) : {};
  return [whole, ...anyOf].flatMap(({ properties = {} }) => Object.keys(properties));
}

function describe(schema: z.ZodType): Json {
  return z.toJSONSchema(schema, { io: 'input', unrepresentable: 'any' });
}

function valueFor(shape: Json, known: Record<string, unknown>, name = ''): Json {
  const { type, anyOf, items, properties = {}, required = [] } = shape;
  if (anyOf) return valueFor(anyOf[0], known, name);
  if (type === 'array') return [valueFor(items, known, name)];
  if (type === 'object') {
    const names = Object.keys(properties).filter((field) => required.includes(field) || field in known);
    return Object.fromEntries(names.map((field) => [field, valueFor(properties[field], known, field)]));
  }
  const choice = shape.enum?.at(0) ?? shape.const;
  return known[name] ?? choice ?? (type === 'boolean' ? true : type === 'integer' || type === 'number' ? 1 : 'text');
}
