import * as z from 'zod/mini';

export const storeRequestSchema = z.object({
  storeName: z.string(),
  /** "get" reads a field, "set" calls an action. */
  type: z.enum(['get', 'set']),
  property: z.string(),
  args: z.optional(z.array(z.unknown())),
  requestId: z.string(),
});
export type StoreRequest = z.infer<typeof storeRequestSchema>;

export const storeResponseSchema = z.object({
  requestId: z.string(),
  result: z.optional(z.unknown()),
  error: z.optional(z.string()),
});
export type StoreResponse = z.infer<typeof storeResponseSchema>;

export const storeStateSchema = z.object({ storeName: z.string(), state: z.record(z.string(), z.unknown()) });
