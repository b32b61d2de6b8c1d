/*
 * Describes a page of a list of any items, and the parameters that ask for one.
 */
import * as z from 'zod/mini';

export interface Page<Item> {
  list: Item[];
  totalCount: number;
  page: number;
  size: number;
}

export function pageSchema<Item extends z.core.$ZodType>(item: Item) {
  return z.object({ list: z.array(item), totalCount: z.number(), page: z.number(), size: z.number() });
}

/**
 * Both may be left out. With a `firstPage` of 1, page 0 fails.
 */
export function pageParamsSchema({ firstPage }: { firstPage: number }) {
  return z.object({
    size: z.optional(z.number().check(z.gte(1))),
    page: z.optional(z.number().check(z.gte(firstPage))),
  });
}
